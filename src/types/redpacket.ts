import type { DataOf, RowOf } from './call'

/** A shop's money for red packets, in yuan: sums come with their fen, ready to show. */
export type RedpacketBalance = DataOf<'GET /api/merchant/redpacket/balance'>

/** Cash that a shop hands out to residents near it. `status` is 1 while it runs and 0 once it was stopped; `total_count` is a day's limit for the AI's campaign, -1 without end. */
export type RedpacketCampaign = RowOf<'GET /api/merchant/redpacket/list'>
