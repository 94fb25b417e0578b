/** The profile by which a shop is found, with its album. */
import { useAi } from '../../billing/ai-usage'
import { noteCalculated } from '../../catalog/shops/changes'
import type { Shop } from '../../catalog/shops/tables'
import { area, get, post, put } from '../../core/area'
import { type Call, type MerchantCall, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { filledDimensions, perHead, type Profile, readProfile, searchWords } from './form'
import { type SearchProfile, searchProfiles, type StorePhoto } from './tables'
import { enrich, sceneTags, storyOf, templateOf } from './writer'

const MOST_PHOTOS = 9

declare module '../../core/calls' { interface Areas { searchProfile: typeof searchProfileAnswers } }
export const searchProfileAnswers = area({
  merchantSearchProfile: [
    get((call: MerchantCall) => profileRecord(profileOf(call.store, call.ownShop), call.ownShop)),
    put((call: MerchantCall<Profile & { store_photos?: StorePhoto[] }>) => keep(call, { ...savedProfile(call), ...readProfile(call) }, call.field('store_photos') === undefined ? undefined : readPhotos(call, 'store_photos'))),
  ],
  merchantSearchEnrich: post((call: MerchantCall) => {
    useAi(call.store, call.ownShop.id, 'profile', '补全了店铺画像')
    return keep(call, enrich(call.store, call.ownShop, savedProfile(call)))
  }),
  merchantSearchPhotos: post((call: MerchantCall<{ photos: StorePhoto[]; store_photos?: StorePhoto[] }>) => keep(call, savedProfile(call), readPhotos(call, 'photos'))),
  merchantSearchReindex: post(({ store, ownShop }: MerchantCall) => indexShop(store, ownShop)),
  merchantSearchTagTemplate: get((call: MerchantCall) => templateOf(call.ownShop)),
  merchantSearchSceneTags: post((call: MerchantCall<{ keywords?: string[] }>) => {
    useAi(call.store, call.ownShop.id, 'profile', '写好了场景标签')
    return sceneTags(call, call.texts('keywords'))
  }),
  merchantSearchBrandStory: post((call: MerchantCall) => {
    useAi(call.store, call.ownShop.id, 'profile', '扩写了品牌故事')
    return { story: storyOf(call, savedProfile(call).brand_story) }
  }),
})

const profileOf = (store: Store, { id: shopId }: Pick<Shop, 'id'>) => store.first(searchProfiles, { shopId })
const savedProfile = ({ store, ownShop }: MerchantCall): Profile => profileOf(store, ownShop)?.profile ?? {}

/** The shop's settings say these too. Only what differs is kept here, so that the profile follows when they change. */
const fromSettings = ({ hours, address, phone }: Shop): Profile => ({ business_hours: hours, address, phone })

export function withoutSettings(profile: Profile, shop: Shop): Profile {
  const known = fromSettings(shop)
  return Object.fromEntries(Object.entries(profile).filter(([name, value]) => value !== known[name as keyof Profile]))
}

function profileRecord(saved: SearchProfile | undefined, shop: Shop) {
  if (!saved) return undefined
  const profile = { ...fromSettings(shop), ...saved.profile }
  return {
    ...profile, id: saved.id, business_id: saved.shopId, store_photos: saved.photos, enriched_fields: filledDimensions(profile),
    created_at: saved.createdAt, updated_at: saved.updatedAt,
  }
}

/** Whoever searches finds the shop by its new words at once. */
function keep({ store, ownShop: shop }: MerchantCall, told: Profile, photos?: StorePhoto[]) {
  const profile = withoutSettings(told, shop)
  const before = profileOf(store, shop)
  const saved = before ?? store.add(searchProfiles, { shopId: shop.id, profile })
  store.change(searchProfiles, saved.id, { profile, photos: photos ?? saved.photos, updatedAt: new Date().toISOString() })
  if (profile.price_range !== before?.profile.price_range) noteCalculated(store, shop.id, { averageSpend: perHead(profile) })
  indexShop(store, shop)
  return profileRecord(profileOf(store, shop), shop)
}

export function indexShop(store: Store, shop: Pick<Shop, 'id'>) {
  const profile = profileOf(store, shop)?.profile ?? {}
  noteCalculated(store, shop.id, { profileTags: searchWords(profile), story: profile.brand_story ?? '' })
}

function readPhotos(call: Call<{ photos?: StorePhoto[]; store_photos?: StorePhoto[] }>, name: 'photos' | 'store_photos'): StorePhoto[] {
  const given = call.field(name) ?? []
  if (!Array.isArray(given) || given.length > MOST_PHOTOS) refuse(`最多${MOST_PHOTOS}张照片`)
  return given.map((photo, order) => {
    const one = call.with(photo)
    return { url: one.picture('url') || refuse('缺少图片'), caption: one.text('caption'), order, isCover: one.flag('isCover') === true }
  })
}
