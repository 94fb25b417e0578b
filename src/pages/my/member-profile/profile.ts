import type { DataOf } from '@/types/call'

export type Profile = Exclude<DataOf<'GET /api/member/profile-data'>, { consume_timeline: unknown }>

export type Growth = DataOf<'GET /api/member/growth'>

/** "138****0001"; a number of another length stays as it is. */
export const hiddenPhone = (phone = '') => phone.length === 11 ? `${phone.slice(0, 3)}****${phone.slice(-4)}` : phone
