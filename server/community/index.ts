/** What residents tell the town. */
import { area, post } from '../area'
import { refuse, type Call } from '../call'
import { postRecord } from './record'
import { posts, type Post } from './tables'

const HOME_DISTRICT = '421202'
const types: Post['type'][] = [1, 2, 3, 4, 6]

export const community = area({
  ugcPost: post(publishPost),
})

function publishPost(call: Call) {
  const { resident, store } = call
  if (!resident.phone) refuse('请先绑定手机号')
  const content = call.text('content') || refuse('请填写内容')
  const published = store.add(posts, {
    type: types.find(type => type === call.number('post_type')) ?? 1,
    memberId: resident.id,
    title: call.text('title'),
    content,
    pictures: call.pictures('images'),
    tags: call.texts('tags'),
    districtCode: call.text('district_code', 'city_code') || HOME_DISTRICT,
    status: 1,
  })
  return postRecord(store, published, resident)
}
