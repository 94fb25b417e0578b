import { computed, ref, watch } from 'vue'
import { pageTimer } from '@/platform/page'
import { simulate } from '@/platform/simulation'
import { apiEndpoints } from '@/shared/endpoints'
import { apiPost } from '@/utils/api'
import { useAction } from './action'

const WAIT = 60

/** A mobile number and the code that is sent to it, for `PhoneCode` and the form around it. */
export function usePhoneCode() {
  const { every, cancel } = pageTimer()
  const phone = ref('')
  const code = ref('')
  const countdown = ref(0)
  /** No short message comes: the operator of this town tells the code. */
  const operatorTells = ref(false)
  const canSendCode = computed(() => /^1[3-9]\d{9}$/.test(phone.value))
  /** What the form sends. */
  const proof = computed(() => ({ phone: phone.value, code: code.value }))
  const isComplete = computed(() => canSendCode.value && /^\d{6}$/.test(code.value))
  // The code belongs to the number that it was sent to.
  watch(phone, () => { code.value = '' })

  const { run: sendCode, busy: sending } = useAction({
    run: () => apiPost(apiEndpoints.authSendBindSms, { phone: phone.value }, 'member'),
    loading: '发送中...',
    success: ({ data }) => data?.operator_tells ? undefined : '验证码已发送',
    failure: '发送失败',
    lost: '网络错误',
    onSuccess({ data }) {
      operatorTells.value = data?.operator_tells === true
      if (data?.simulated_code) void showCode(data.simulated_code)
      countdown.value = WAIT
      const timer = every(1000, () => { if (--countdown.value <= 0) cancel(timer) })
    },
  })

  /** Nothing comes to a phone from the sample's town. */
  async function showCode(sent: string) {
    const outcome = await simulate('短信', { filled: '填入验证码', read: '知道了' }, 'read', { 验证码: sent })
    if (outcome === 'filled') code.value = sent
  }
  return { phone, code, countdown, operatorTells, canSendCode, isComplete, proof, sendCode, sending }
}
export type PhoneCode = ReturnType<typeof usePhoneCode>
