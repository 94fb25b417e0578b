/** The six kinds that residents publish: what each form holds, needs and sends. */
import type { Fields } from '@/platform/request'
import { apiEndpoints as at } from '@/shared/endpoints'
import type { FieldsOf } from '@/types/call'
import type { Id } from '@/types/id'

/**
 * `kinds` hands out this very object, with the same `images` array. A page that fills it in needs
 * its own copy, array included, or the entries would still be there the next time the form opens.
 */
const post = {
  title: '', content: '', images: [] as string[], tags: '', is_private: false, city_code: '', district_code: '',
}
/**
 * The cast lets the category start out unchosen while the form's type still allows an id.
 */
const service = {
  title: '', service_category_id: undefined as Id | undefined, description: '', service_tags: '', price_desc: '', service_area: '', contact_name: '', contact_phone: '',
}
const offer = {
  title: '', job_category_id: undefined as Id | undefined, job_type: 1, salary_min: '', salary_max: '', description: '', requirements: '', company_name: '',
  work_address: '', contact_name: '', contact_phone: '', urgency: false,
}
const seeker = {
  name: '', gender: 0, age: '', education: '', expected_job_category_id: undefined as Id | undefined, expected_salary_min: '', expected_salary_max: '',
  self_intro: '', skills: '', contact_phone: '',
}
const promotion = {
  title: '', category_id: undefined as Id | undefined, merchant_name: '', original_price: '', promotion_price: '', description: '', valid_until: '',
  contact_phone: '', address: '',
}
/**
 * `category` is a position in `secondhandCategories`, so a new form starts at the first, 数码电子.
 */
const secondhand = {
  title: '', category: 0, original_price: '', selling_price: '', description: '', contact_phone: '', location: '',
}

/**
 * The form types follow from the objects above, so a field added there is known to `Kind` as well.
 */
export type PostForm = typeof post
export type ServiceForm = typeof service
export type OfferForm = typeof offer
export type SeekerForm = typeof seeker
export type PromotionForm = typeof promotion
export type SecondhandForm = typeof secondhand

/**
 * The form holds a position in this list and the server gets the name, so reordering changes what
 * a position held in a form means.
 */
export const secondhandCategories = ['数码电子', '家具家电', '服饰箱包', '图书文具', '母婴用品', '运动户外', '其他']

type PublishPath = typeof at.ugcPost | typeof at.ugcServiceList | typeof at.jobPostingCreate | typeof at.jobSeekingCreate

/**
 * `keyof Form` ties the field names to the form: a misspelt one in `required` or `written` doesn't
 * compile.
 */
interface Kind<Form> {
  title: string
  /** The form at its start. */
  form: Form
  /** Takes a text that the page was opened with. */
  main?: keyof Form
  required: (keyof Form)[]
  /** What is said when one of them is empty. */
  missing: string
  path: PublishPath
  /**
   * Makes the request's fields out of the form, which may be named and nested differently.
   */
  body: (form: Form) => FieldsOf<`POST ${PublishPath}`>
  /** What the AI may write. */
  written: (keyof Form)[]
}

/**
 * Each entry is checked against its own form on the way in, then widened so that different forms
 * fit into one table. Beyond this cast the compiler no longer knows which fields a form has.
 */
const kind = <Form>(kind: Kind<Form>) => kind as unknown as Kind<Fields>

/**
 * Looked up by any text, so an unknown kind gives undefined and callers have to expect that.
 */
export const kinds: Record<string, Kind<Fields> | undefined> = {
  post: kind<PostForm>({
    title: '发动态',
    form: post,
    main: 'content',
    required: ['content'],
    missing: '请输入内容',
    path: at.ugcPost,
    // The form's switch goes out as a number: false as 0, true as 1.
    body: form => ({ ...form, is_private: Number(form.is_private) }),
    written: ['title', 'content', 'tags'],
  }),
  service: kind<ServiceForm>({
    title: '发布便民服务',
    form: service,
    main: 'description',
    required: ['title', 'description'],
    missing: '请填写标题和描述',
    path: at.ugcServiceList,
    body: form => ({ ...form }),
    written: ['title', 'description', 'service_tags', 'price_desc', 'service_area'],
  }),
  'job-posting': kind<OfferForm>({
    title: '发布招聘',
    form: offer,
    main: 'description',
    required: ['title', 'description'],
    missing: '请填写职位标题和描述',
    path: at.jobPostingCreate,
    body: form => ({ ...form }),
    written: ['title', 'description', 'requirements', 'salary_min', 'salary_max', 'company_name', 'work_address'],
  }),
  'job-seeking': kind<SeekerForm>({
    title: '发布求职',
    form: seeker,
    main: 'self_intro',
    required: ['name', 'self_intro'],
    missing: '请填写姓名和自我介绍',
    path: at.jobSeekingCreate,
    body: form => ({ ...form }),
    written: ['self_intro', 'skills', 'expected_salary_min', 'expected_salary_max'],
  }),
  promotion: kind<PromotionForm>({
    title: '发布优惠',
    form: promotion,
    required: ['title', 'description'],
    missing: '请填写优惠标题和详情',
    path: at.ugcPost,
    // `description` is sent as `content`. The fields that aren't named here, such as `valid_until`
    // and `address`, go into `extra_data`, and so would a new one.
    body: ({ title, description, category_id, ...extra_data }) => ({ type: 'promotion', title, content: description, business_id: category_id ?? null, extra_data }),
    written: ['title', 'description', 'original_price', 'promotion_price', 'valid_until', 'contact_phone', 'address'],
  }),
  secondhand: kind<SecondhandForm>({
    title: '发布二手',
    form: secondhand,
    required: ['title', 'description'],
    missing: '请填写物品标题和描述',
    path: at.ugcPost,
    // The position becomes a name: category 2 is sent as 服饰箱包 inside `extra_data`, next to the
    // prices, the phone number and the location.
    body: ({ title, description, category, ...extra }) => ({ post_type: 6, title, content: description, extra_data: { ...extra, category: secondhandCategories[category] } }),
    written: ['title', 'description', 'original_price', 'selling_price', 'contact_phone', 'location'],
  }),
}

/** Brings what the AI wrote into the form; what it left open stays as it is. */
export function takeWritten(type: string, form: Fields, generated: Fields) {
  // `||` makes an empty text count as left open, just like a missing field. For an unknown kind
  // the loop has nothing to go through.
  for (const name of kinds[type]?.written ?? []) form[name] = generated[name] || form[name]
  // The AI says the category's name, the form holds its place in the list.
  const category = secondhandCategories.indexOf(String(generated.category))
  // A name that isn't in the list gives -1 and leaves the user's category alone. Position 0 is a
  // valid one, hence `>=`.
  if (type === 'secondhand' && category >= 0) form.category = category
}
