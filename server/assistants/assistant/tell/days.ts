/** Days as one says them, in what was put together from records. */
import type { Answer } from '../reply'

/** "明年3月7日" */
function spokenDay(year = 0, month = 0, day = 0) {
  const away = year - new Date().getFullYear()
  return `${{ [-1]: '去年', 0: '', 1: '明年' }[away] ?? `${year}年`}${month}月${day}日`
}

/** What a sentence ends with may be missing on record, or bring its own full stop along. */
export const toldDays = (told: Answer): Answer => ({
  ...told, text: told.text.replace(/[：，。]+。/g, '。').replace(/(?<!\d)(\d{4})-(\d\d)-(\d\d)(?!\d)/g, (_, ...day: string[]) => spokenDay(...day.slice(0, 3).map(Number))),
})
