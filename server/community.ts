/** What residents tell the town. */
import { area, post } from './area'
import { refuse, type Call } from './call'
import { postRecord } from './records'
import type { Post } from './town'

const HOME_DISTRICT = '421202'
const types: Post['type'][] = [1, 2, 3, 4, 6]

export const community = area({
  ugcPost: post(publishPost),
})

function publishPost(call: Call) {
  const { resident, store } = call
  if (!resident.phone) refuse('请先绑定手机号')
  const content = call.text('content') || refuse('请填写内容')
  const published = store.add('posts', {
    type: types.find(type => type === call.number('post_type')) ?? 1,
    memberId: resident.id,
    title: call.text('title'),
    content,
    pictures: call.texts('images'),
    tags: call.texts('tags'),
    districtCode: call.text('district_code', 'city_code') || HOME_DISTRICT,
    likes: [],
    viewCount: 0,
    status: 1,
    createdAt: new Date().toISOString(),
  })
  return postRecord(store, published, resident)
}
