/** Who hires, and who looks for work. */
import type { Id } from '../../../src/types/id'
import { area, get, post } from '../../core/area'
import { type Call, type Paging, refuse, type Switch } from '../../core/call'
import { rowsInNamed } from '../../tools/geography/regions'
import { authorOf, districtOf, linesIn, tagsIn } from './author'
import { toggleLike } from './likes'
import { jobRecord, offerRecord, seekerRecord } from './record'
import { statusOf } from './review'
import { type Post, posts } from './tables'
import { viewPost } from './view'

const OFFER = 3
const SEEKER = 4

const categories = ['餐饮服务', '销售导购', '家政服务', '司机配送', '工厂普工', '文员行政', '教育培训', '美容美发', '建筑装修', '其他']
  .map((name, index) => ({ id: index + 1, name }))

declare module '../../core/calls' { interface Areas { job: typeof jobAnswers } }
export const jobAnswers = area({
  jobCategories: get(() => ({ categories })),
  jobPostingList: get((call: Call<{ district?: string; city?: string } & Paging>) => listJobs(call, OFFER, post => offerRecord(call.store, post))),
  jobSeekingList: get((call: Call<{ district?: string; city?: string } & Paging>) => listJobs(call, SEEKER, seekerRecord)),
  jobPostingCreate: post(publishOffer),
  jobSeekingCreate: post(publishSeeker),
  ugcJobDetail: [get('/:id', call => jobRecord(call.store, viewPost(call, call.pathId(), [OFFER, SEEKER]))), post('/:id/like', toggleLike('post'))],
})

const listJobs = <Job>(call: Call<{ district?: string; city?: string } & Paging>, type: Post['type'], show: (post: Post) => Job) =>
  call.pageOf(posts, [{ status: 1, type }, rowsInNamed(posts.districtCode, call.text('district', 'city'))], ['-createdAt', '-id'], show)

interface JobOffer {
  company_name?: string
  job_type?: Id
  requirements?: string
  work_address?: string
  contact_name?: string
  contact_phone?: string
  salary_min?: string
  salary_max?: string
  urgency?: Switch
  district_code?: string
  city_code?: string
  title: string
  description: string
  job_category_id?: Id
}

function publishOffer(call: Call<JobOffer>) {
  const extra: Record<string, string> = linesIn(call, ['company_name', 'job_type', 'requirements', 'work_address', 'contact_name', 'contact_phone'], ['salary_min', 'salary_max'])
  if (call.flag('urgency')) extra.urgency = '1'
  return publish(call, OFFER, {
    title: call.text('title') || refuse('请填写职位标题'), content: call.text('description') || refuse('请填写职位描述'), category: call.number('job_category_id'), extra,
  })
}

interface JobSeeker {
  name?: string
  gender?: Id
  age?: string
  education?: string
  skills?: string
  contact_phone?: string
  expected_salary_min?: string
  expected_salary_max?: string
  district_code?: string
  city_code?: string
  self_intro: string
  expected_job_category_id?: Id
}

function publishSeeker(call: Call<JobSeeker>) {
  const extra: Record<string, string> = linesIn(call, ['name', 'gender', 'age', 'education', 'skills', 'contact_phone'], ['expected_salary_min', 'expected_salary_max'])
  extra.skills = tagsIn(call, 'skills').join(',')
  return publish(call, SEEKER, {
    title: `${extra.name || refuse('请填写姓名')}求职`, content: call.text('self_intro') || refuse('请填写自我介绍'), category: call.number('expected_job_category_id'), extra,
  })
}

interface Job { title: string; content: string; category?: number; extra: Record<string, string> }

function publish(call: Call<{ district_code?: string; city_code?: string }>, type: Post['type'], { title, content, category, extra }: Job) {
  const author = authorOf(call)
  const chosen = categories.find(({ id }) => id === category)
  const { id, status } = call.store.add(posts, {
    type, title, content,
    memberId: author.id,
    districtCode: districtOf(call, author),
    categoryId: chosen?.id,
    extra: chosen ? { ...extra, category_name: chosen.name } : extra,
    status: statusOf(title, content, ...Object.values(extra)),
  })
  return { id, status }
}
