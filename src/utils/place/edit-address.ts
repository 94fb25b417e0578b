import { ui } from '@/utils/ui'

/** The map knows the building; its floor and flat only who lives there. Nothing when they left it as it was. */
export async function editAddress(title: string, value: string): Promise<string | undefined> {
  const address = await ui.prompt({ title, placeholder: '请输入详细地址（如：XX小区X栋X单元）', value, maxlength: 200, confirmText: '确定', cancelText: '取消' })
  if (address === undefined) return undefined
  if (!address) return void ui.showToast('请输入地址')
  ui.showToast('地址已更新', { icon: 'success' })
  return address
}
