import { computed } from 'vue'

/** For a sheet or dialog that stands open while there is a record to show; closing it lets the record go. */
export const openWhile = <Shown>(record: { value: Shown | undefined }) => computed({
  get: () => Boolean(record.value),
  set: () => { record.value = undefined },
})
