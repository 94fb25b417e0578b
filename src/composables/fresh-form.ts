import { reactive, watch, type WatchSource } from 'vue'

/** The fields of a sheet or dialog. They begin again whenever it opens or closes, so that nobody finds what was typed the last time. */
export function useFreshForm<Form extends object>(holder: WatchSource, begin: () => Form): Form {
  const form = reactive(begin()) as Form
  watch(holder, () => { Object.assign(form, begin()) })
  return form
}
