/** What the language model fills in of each form; the rest is read by plain rules. */
import type { Fields } from '../../tools/language-model/writing'

const title = { about: '标题', longest: 20 }
const place = { about: '他说的地点', longest: 40 }
const price = { about: '现在的价格，单位元' }
const originalPrice = { about: '原价，单位元' }

export const forms: Record<string, { what: string; fields: Fields<string> }> = {
  post: { what: '一条发给街坊的动态', fields: { title, content: { about: '正文', longest: 300 }, tags: { about: '一到三个话题，用英文逗号隔开', longest: 20 } } },
  service: {
    what: '一条便民服务信息',
    fields: { title, description: { about: '做什么、怎么约', longest: 300 }, service_tags: { about: '服务项目，用英文逗号隔开', longest: 40 }, price_desc: { about: '他说的价格', longest: 20 }, service_area: { about: '他说的服务区域', longest: 40 } },
  },
  'job-posting': {
    what: '一条招聘信息',
    fields: {
      title, description: { about: '做什么、几点上下班', longest: 300 }, requirements: { about: '他说的要求', longest: 100 },
      salary_min: { about: '最低月薪，单位元' }, salary_max: { about: '最高月薪，单位元' }, company_name: { about: '他说的单位名称', longest: 30 }, work_address: place,
    },
  },
  'job-seeking': {
    what: '一条求职信息',
    fields: {
      self_intro: { about: '自我介绍', longest: 300 }, skills: { about: '他会的，用英文逗号隔开', longest: 60 },
      expected_salary_min: { about: '期望的最低月薪，单位元' }, expected_salary_max: { about: '期望的最高月薪，单位元' },
    },
  },
  promotion: { what: '一条促销信息', fields: { title, description: { about: '卖什么、便宜多少', longest: 300 }, original_price: originalPrice, promotion_price: price, address: place } },
  secondhand: { what: '一条二手转让信息', fields: { title, description: { about: '东西怎么样、为什么转', longest: 300 }, original_price: originalPrice, selling_price: price, location: place } },
}
