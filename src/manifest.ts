/** What the app says of itself, and what its pages take where they say nothing. */
export const manifest = {
  name: 'Vorlane',
  description: 'AI智能助手 - 您的本地生活小管家',
  versionName: '1.0.5',
  versionCode: 105,
  window: { navigationBarTitle: 'Tamsora', background: '#000000', titleColor: '#ffffff' },
}
