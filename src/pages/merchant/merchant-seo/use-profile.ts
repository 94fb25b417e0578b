import { type Ref, ref, shallowRef } from 'vue'
import { useAction } from '@/composables/action'
import { useRenewed } from '@/composables/renewal'
import type { DataOf } from '@/types/call'
import type { ReviewAggregate } from '@/types/review'
import { apiGet, merchantGet, merchantPost, merchantPut } from '@/utils/api'
import { actingBusinessId } from '@/utils/identity/auth'
import { logger } from '@/utils/log'
import { copyOf, withEdits } from '@/utils/records/edits'
import { readReviewAggregate } from '@/utils/records/review'
import { eitherSucceeded, failureText, succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'
import { bodyOf, flagNames, readFlag, readProfile, type StoreSearchProfile } from './profile'

export type SceneTagTemplate = DataOf<'GET /api/merchant-profile/scene-tag-template'>

const PATH = '/api/merchant-profile'
const log = logger('pages/merchant/merchant-seo')

/** The profile as the merchant edits it. What they have typed outlives every reload, until it is saved. */
export function useProfile() {
  const profile = ref() as Ref<StoreSearchProfile | undefined>
  const isLoaded = ref(false)
  const failure = ref('')
  const template = shallowRef<SceneTagTemplate>()
  const reviewAgg = shallowRef<ReviewAggregate>()
  /** As it last came, or was sent. */
  let before: StoreSearchProfile | undefined

  async function ask() {
    const reply = await merchantGet(PATH)
    if (!succeeded(reply)) throw reply
    return reply.data && readProfile(reply.data)
  }

  function take(fresh: StoreSearchProfile | undefined) {
    profile.value = fresh && profile.value && before ? withEdits(fresh, profile.value, before) : fresh
    before = fresh && copyOf(fresh)
  }

  const { run: load } = useRenewed(ask, fresh => {
    failure.value = ''
    isLoaded.value = true
    take(fresh)
    if (fresh) void loadReviewAgg()
  }, cause => {
    log.error('[SEO画像] 加载失败:', cause)
    failure.value = failureText(cause, '加载失败')
    if (isLoaded.value) ui.showToast(failure.value)
  })

  async function loadReviewAgg() {
    try {
      const reply = await apiGet(`/api/review/agg/${actingBusinessId()}`)
      if (eitherSucceeded(reply) && reply.data) reviewAgg.value = readReviewAggregate(reply.data)
    } catch (error) {
      log.error('[SEO画像] 口碑加载失败:', error)
    }
  }

  async function loadTemplate() {
    try {
      const reply = await merchantGet(`${PATH}/scene-tag-template`)
      if (succeeded(reply) && reply.data) template.value = reply.data
    } catch (error) {
      log.error('[merchant-seo] 加载场景模板失败:', error)
    }
  }

  const { run: save, busy: saving } = useAction({
    async run() {
      take(await ask())
      const sent = copyOf(profile.value!)
      const reply = await merchantPut(PATH, bodyOf(sent))
      if (succeeded(reply)) before = sent
      return reply
    },
    success: '保存成功',
    failure: '保存失败',
    onSuccess: () => load(),
  })

  const { run: enrich, busy: enriching } = useAction({
    run: () => merchantPost(`${PATH}/enrich`), success: '画像已丰满', failure: 'AI丰满失败', onSuccess: () => load(),
  })
  const { run: reindex } = useAction({ run: () => merchantPost(`${PATH}/reindex`), success: '索引已重建', failure: '重建失败' })

  const { run: expandStory, busy: expandingStory } = useAction({
    run: () => merchantPost(`${PATH}/expand-brand-story`),
    isSuccess: reply => succeeded(reply) && Boolean(reply.data?.story),
    success: '已生成',
    failure: '扩写失败',
    onSuccess({ data }) { profile.value!.brand_story = data!.story! },
  })

  /** The AI answers the tags that it was sent among its own, so they take the place of the merchant's. */
  const { run: generateSceneTags, busy: generatingSceneTags } = useAction({
    run: () => merchantPost(`${PATH}/generate-scene-tags`, { keywords: profile.value!.custom_tags }),
    success: 'AI已生成场景标签',
    failure: 'AI生成失败',
    onSuccess({ data = {} }) {
      const { template_tags } = profile.value!
      const { ambiance_tags, business_hours, parking_info } = data
      Object.assign(profile.value!, {
        ...Array.isArray(ambiance_tags) && { custom_tags: ambiance_tags.filter(tag => !template_tags.includes(tag)) },
        ...Object.fromEntries(flagNames.filter(name => name in data).map(name => [name, readFlag(data[name])])),
        ...business_hours ? { business_hours } : {},
        ...parking_info ? { parking_info } : {},
      })
    },
  })

  function applyTemplate() {
    const { ambiance_tags, all_facilities } = template.value!
    Object.assign(profile.value!, all_facilities, Array.isArray(ambiance_tags) && { template_tags: [...ambiance_tags] })
    ui.showToast('已应用行业模板', { icon: 'success' })
  }

  return {
    profile, isLoaded, failure, template, reviewAgg, load, loadTemplate, applyTemplate,
    save, saving, enrich, enriching, reindex, expandStory, expandingStory, generateSceneTags, generatingSceneTags,
    /** The album goes out on its own. */
    noteSaved(store_photos: StoreSearchProfile['store_photos']) { if (before) before = { ...before, store_photos } },
  }
}
