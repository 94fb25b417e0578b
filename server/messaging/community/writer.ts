/** Writes what a resident wants to publish, from templates and their own words. Where the town has a language model, that writes it better. */
import { refuse } from '../../core/call'
import { choiceOf } from '../../core/choices'
import { sentence } from '../../core/text'
import { readSaid, type Said } from './said'

type Fields = Record<string, string>

const LONGEST_TITLE = 20

const secondhandWords: [category: string, words: RegExp][] = [
  ['数码电子', /手机|电脑|耳机|相机|平板|键盘|游戏机|充电|iphone|ipad/i],
  ['家具家电', /沙发|床|桌|椅|柜|冰箱|洗衣机|空调|风扇|电视|微波炉|灯/],
  ['服饰箱包', /衣|裙|裤|鞋|包|帽|外套|首饰/],
  ['图书文具', /书|教材|文具|笔记|钢笔/],
  ['母婴用品', /婴|宝宝|奶瓶|推车|尿|玩具|儿童/],
  ['运动户外', /自行车|单车|球|帐篷|跑步机|哑铃|钓|滑板|瑜伽/],
]

const topics: [tag: string, words: RegExp][] = [
  ['美食', /吃|喝|菜|面|汤|奶茶|咖啡|火锅|味道/], ['探店', /店|新开|打卡/], ['周末', /周[六日末]|假期/], ['户外', /爬山|跑步|骑车|公园|徒步|潜山|淦河/],
  ['亲子', /孩子|宝宝|娃|小朋友/], ['宠物', /猫|狗|宠物/], ['求助', /请问|求|有没有人|谁知道|捡到|丢/], ['桂花', /桂花/], ['温泉', /温泉/],
]

const title = (clause = '') => Array.from(clause).slice(0, LONGEST_TITLE).join('')
const listed = (...lines: [name: string, value: string][]) => lines.filter(([, value]) => value).map(([name, value]) => `\n${name}：${value}`).join('')
const matching = (clauses: string[], words: RegExp) => clauses.filter(clause => words.test(clause)).join('，')

const writers: Record<string, (said: Said) => Fields> = {
  post: ({ text, clauses }) => ({
    title: title(clauses[0]),
    content: `${sentence(text)}\n\n${/[？?]|请问|求|有没有/.test(text) ? '知道的街坊留个言，先谢谢了。' : '你们呢？评论里聊聊。'}`,
    tags: topics.filter(([, words]) => words.test(text)).map(([tag]) => tag).slice(0, 3).join(','),
  }),

  service: ({ text, clauses, place, price, phone }) => ({
    title: title(clauses[0]),
    description: `${sentence(text)}\n\n上门前先电话说清楚地点和时间，价格当面说定再动手。${listed(['服务区域', place], ['电话', phone])}`,
    service_tags: clauses[0].split(/[、和\s]/).map(tag => tag.trim()).filter(tag => tag.length > 1 && tag.length <= 6).join(','),
    price_desc: price && `${price}元${/起|以上/.test(text) ? '起' : ''}`,
    service_area: place,
  }),

  'job-posting': ({ text, clauses, place, wage: [salary_min, salary_max] }) => ({
    title: title(clauses.find(clause => /招/.test(clause)) ?? clauses[0]),
    description: `${sentence(text)}\n\n做什么、几点上下班、怎么结算，来之前都可以电话里问清楚。`,
    requirements: matching(clauses, /经验|健康证|驾照|学历|岁|证书|会.{1,6}的|认真|勤快|长期/),
    salary_min,
    salary_max,
    company_name: /([一-龥]{2,12}?(?:公司|店|餐厅|酒楼|超市|工厂|工作室|茶|坊))(?=招|$|[，,])/.exec(text)?.[1] ?? '',
    work_address: place,
  }),

  'job-seeking': ({ text, clauses, wage: [expected_salary_min, expected_salary_max] }) => ({
    self_intro: `${sentence(/^[我本]/.test(text) ? text : `我${/^[想找会能做干]/.test(text) ? '' : '是'}${text}`)}\n\n合适的话联系我，细节见面谈。`,
    skills: clauses.flatMap(clause => /(?:会|能|擅长|懂)([^，,]{2,16})$/.exec(clause)?.[1].split(/[、和]/) ?? []).join(','),
    expected_salary_min,
    expected_salary_max,
  }),

  promotion: ({ text, clauses, place, price, originalPrice, phone }) => ({
    title: title(clauses[0]),
    description: `${sentence(text)}\n\n路过可以进来看看，想先问清楚就打个电话。`,
    original_price: originalPrice,
    promotion_price: price,
    valid_until: /(?:到|至|截止)\s*((?:\d{4}[-年])?\d{1,2}[-月]\d{1,2}[日号]?)/.exec(text)?.[1] ?? '',
    contact_phone: phone,
    address: place,
  }),

  secondhand: ({ text, clauses, place, price, originalPrice, phone }) => ({
    title: title(clauses[0].replace(/^(?:卖掉?|出售?|转让?|处理)/, '')),
    description: `${sentence(text)}\n\n想看实物的话先联系我。`,
    category: secondhandWords.find(([, words]) => words.test(text))?.[0] ?? '其他',
    original_price: originalPrice,
    selling_price: price,
    contact_phone: phone,
    location: place,
  }),
}

/** The fields of the form for this kind; nothing for a kind that doesn't exist. */
export function write(kind: string, description: string): Fields | undefined {
  const said = readSaid(description)
  return choiceOf(writers, kind)?.(said.clauses.length ? said : refuse('请先写一句想发布的内容'))
}
