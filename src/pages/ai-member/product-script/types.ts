/**
 * Lists the types and scenes to choose from, with lookups that turn a value back into its name and
 * give an unlisted one back unchanged.
 */
export const typeOptions = [
  { value: 'selling_point', name: '卖点' },
  { value: 'recommend', name: '推荐' },
  { value: 'scene', name: '场景' },
  { value: 'promotion', name: '促销' },
  { value: 'pairing', name: '搭配' },
]
export const sceneOptions = [{ value: 'chat', name: '聊天' }, { value: 'notice', name: '站内信' }, { value: 'poster', name: '海报' }]
export const sceneLabel = (scene: string) => sceneOptions.find(({ value }) => value === scene)?.name ?? scene
export const typeLabel = (type: string) => typeOptions.find(({ value }) => value === type)?.name ?? type
