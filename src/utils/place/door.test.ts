/*
 * Filters a mixed list with `lacksDoor`: 金桂路26号 followed by an estate's name still lacks a door,
 * 淦河大道1号 alone doesn't.
 */
import { expect, test } from 'vitest'
import { lacksDoor } from './door'

test('an address without a door is told from one that has it', () => {
  const lacking = ['咸宁市咸安区金桂路26号桂语花园', '咸宁市咸安区金桂路26号 桂语花园', '书台街社区', '三元里菜场']
  const whole = ['桂语花园3栋502', '桂语花园 三栋二单元', '淦河大道1号', '长安大道208号三楼 山野健身', '贺胜路A座', '王家湾3组', '3-502']
  expect([...lacking, ...whole].filter(lacksDoor)).toEqual(lacking)
})
