/*
 * Feeds two places around the conversation from two independent requests that loadAll starts
 * together. It runs when the page shows with data older than thirty seconds, when the place
 * changes, and through useRenewal. Guides go through startRotation, which swaps the list, shows
 * the first line and restarts the timer; announcements are simply replaced. A claimed coupon is
 * taken out of both without a new request.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { useRenewal } from '@/composables/renewal'
import { useWheneverShown } from '@/composables/whenever-shown'
import { pageListener, pageTimer } from '@/platform/page'
import { apiEndpoints } from '@/shared/endpoints'
import { readOffer } from '@/shared/records/coupon'
import { idOf, type Raw, type RawOf } from '@/shared/records/fields'
import type { RowOf } from '@/types/call'
import type { Announcement, Guide } from '@/types/offer'
import type { Reply } from '@/types/reply'
import { apiGet, apiPost, getAnnouncements } from '@/utils/api'
import { logger } from '@/utils/log'
import { COUPON_CLAIMED } from '@/utils/member/claimed-coupons'
import { here, hereFields } from '@/utils/place/here'
import { isSwitchedOn } from '@/utils/privacy-switches'
import { succeeded } from '@/utils/reply'

const log = logger('pages/chat/chat')
const FRESH_FOR = 30000
const LINE_FOR = 4000

/** The lines that take turns above the conversation, and the announcements that pass below it. */
export function useGuides() {
  const guides = shallowRef<Guide[]>([])
  const index = ref(0)
  const announcements = shallowRef<Announcement[]>([])
  // Falls back to the first line when a shorter list has just come and the index still points past
  // its end; an empty list gives undefined.
  const currentGuide = computed((): Guide | undefined => guides.value[index.value] ?? guides.value[0])

  const { every, cancel } = pageTimer()
  let rotation: ReturnType<typeof every> | undefined
  let loadedAt = 0

  useWheneverShown(() => { if (Date.now() - loadedAt > FRESH_FOR) loadAll() })
  // Elsewhere other offers are near.
  watch(here, loadAll)

  const noteAsked = useRenewal(async () => loadAll())
  function loadAll() {
    loadedAt = Date.now()
    noteAsked()
    void load(apiGet(apiEndpoints.chatSuggestionList, { channel: 'fixed_guide', ...hereFields() }), rows => {
      // What is on screen is better than nothing.
      if (rows.length) startRotation(rows.map(readGuide))
    })
    // Unlike the guides, an empty answer here does clear what was shown.
    void load(getAnnouncements(hereFields()), rows => { announcements.value = rows.map(readAnnouncement) })
  }

  pageListener<string>(COUPON_CLAIMED, claimed => {
    const others = guides.value.filter(({ offer }) => String(offer?.id) !== claimed)
    // Restarts only if a line really went; otherwise claiming some other coupon would throw the
    // rotation back to its first line.
    if (others.length < guides.value.length) startRotation(others)
    // The type is checked because readAnnouncement builds an offer from the target id for every
    // type, so an equal id alone doesn't mean this coupon.
    announcements.value = announcements.value.filter(({ type, offer }) => type !== 'coupon' || String(offer.id) !== claimed)
  })

  async function load(request: Promise<Reply<Raw[]>>, take: (rows: Raw[]) => void) {
    try {
      const reply = await request
      if (succeeded(reply) && Array.isArray(reply.data)) take(reply.data)
    } catch (error) {
      // Counts as never loaded, so the next showing asks again instead of waiting out the thirty
      // seconds.
      loadedAt = 0
      log.error('加载引导失败:', error)
    }
  }

  function startRotation(lines: Guide[]) {
    // The list has to be in place before show, which reads the current line from it to report it.
    guides.value = lines
    show(0)
    cancel(rotation)
    // The remainder wraps round: of three lines, 2 is followed by 0. A single line needs no timer.
    if (lines.length > 1) rotation = every(LINE_FOR, () => show((index.value + 1) % lines.length))
  }

  function show(next: number) {
    index.value = next
    const copyId = currentGuide.value?.copy_id
    // Reported at every turn of a line, not just its first, and only while tracking is switched
    // on. A failed report is ignored, as the line shows regardless.
    if (copyId && isSwitchedOn('tracking')) apiPost(apiEndpoints.chatSuggestionRecordExpose, { copyId }).catch(() => {})
  }

  return { currentGuide, announcements }
}

function readGuide(raw: RawOf<RowOf<'GET /api/chat-suggestion/list'>>): Guide {
  const offer = raw.coupon_id ? readOffer({ ...raw, business_name: raw.business_name || '附近商家' }) : undefined
  // With neither text nor coupon this reads "附近商家送了您券".
  const text = raw.text || `${offer?.business_name ?? '附近商家'}送了您${offer?.is_redpacket ? '红包' : '券'}`
  return { text: String(text), copy_id: raw.copy_id as Guide['copy_id'], offer }
}

const pictographs = /[\u{1F300}-\u{1F9FF}\u{2600}-\u{27BF}\u{FE00}-\u{FE0F}\u{1FA00}-\u{1FAFF}]/gu

function readAnnouncement(raw: RawOf<RowOf<'GET /api/quorvex/announcements'>>): Announcement {
  const title = String(raw.title || raw.name || '').replace(pictographs, '').trim()
  const content = String(raw.content ?? '')
  const targetId = idOf(raw, 'targetId', 'businessid')
  // The fields after the spread override the raw ones, so the target id serves as coupon id and
  // the cleaned title stands in for a missing shop name.
  const offer = readOffer({ ...raw, coupon_id: targetId, value_desc: content, business_name: raw.business_name || title })
  return { title, content, targetId, offer, type: String(raw.type || 'coupon'), url: String(raw.url ?? ''), is_redpacket: offer.is_redpacket }
}
