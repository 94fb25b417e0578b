/** What a merchant sets and sees of the cruise. */
import { eq, gte } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { ShopId } from '../../../src/types/numbers'
import { aiUses } from '../../billing/ai-usage/tables'
import { inYuan } from '../../billing/money/amounts'
import { area, get, post, waitFor } from '../../core/area'
import { type Call, type MerchantCall, refuse, type Switch } from '../../core/call'
import type { Store } from '../../core/store'
import { DAY, dayOf, startOf } from '../../core/town-time'
import { ownTurn } from '../../core/turns'
import { openCouponsOf } from '../../promotion/coupons/record'
import { byCruise, effectsOf } from './ai-notices'
import { converted, kinds, makeRules, ruleByRule, runCruise, whyUnsound } from './rules'
import { aiLetters, cruiseRules, cruises } from './tables'

declare module '../../core/calls' { interface Areas { cruise: typeof cruiseAnswers } }
export const cruiseAnswers = area({
  cruiseConfig: [get(({ store, ownShop }: MerchantCall) => configOf(store, ownShop.id)), post(saveConfig)],
  cruiseLogs: get(showToday),
  // Others are answered in between.
  cruiseTodayStats: get(waitFor(runFirst, showStats)),
  autoRuleMyRules: get(({ store, ownShop }: MerchantCall) => ({ rules: rulesOf(store, ownShop.id) })),
  autoRuleMyInit: post(({ store, ownShop }: MerchantCall) => {
    makeRules(store, ownShop.id)
    return { rules: rulesOf(store, ownShop.id) }
  }),
  autoRuleMyToggle: post((call: MerchantCall<{ rule_id: Id; enabled?: Switch }>) => { call.store.change(cruiseRules, ownRule(call).id, { enabled: call.flag('enabled') ?? false }) }),
  autoRuleMyUpdate: post(updateRule),
})

/** A shop whose coupons stand on the square already begins with that switch on. */
function configOf(store: Store, shopId: ShopId) {
  const { enabled = false, plaza = openCouponsOf(store, shopId).length > 0 } = store.first(cruises, { shopId }) ?? {}
  return { enabled, plaza_coupon_enabled: plaza }
}

function saveConfig(call: MerchantCall<{ enabled?: Switch; plaza_coupon_enabled?: Switch }>) {
  const { store, ownShop: { id: shopId } } = call
  const config = { enabled: call.flag('enabled') ?? false, plaza: call.flag('plaza_coupon_enabled') ?? false }
  if (!store.change(cruises, { shopId }, config)) store.add(cruises, { shopId, ...config })
  if (!config.enabled) return
  makeRules(store, shopId)
  runCruise(call.backend, shopId)
}

function showToday(call: MerchantCall) {
  const { store, ownShop: { id: shopId } } = call
  runCruise(call.backend, shopId)
  const today = startOf(dayOf())
  const { letters, coupons } = effectsOf(store, shopId, today, byCruise)
  return { ai_advisor: store.count(aiUses, [{ shopId, quota: 'ai_advisor' }, gte(aiUses.at, today)]), ai_marketing: coupons, inbox_messages: letters }
}

async function runFirst({ backend, ownShop: { id } }: Call<{ days?: number }>) {
  for (const _ of ruleByRule(backend, id)) await ownTurn()
}

function showStats(call: Call<{ days?: number }>) {
  const { store, ownShop: { id: shopId } } = call
  const days = call.count('天数', 1, 365, 'days') ?? 1
  const { letters, people, conversion, revenue, coupons, used, redemption } = effectsOf(store, shopId, new Date(Date.now() - days * DAY).toISOString(), byCruise)
  return { overview: {
    total_executions: letters, converted_count: people, conversion_rate: conversion, total_revenue: inYuan(revenue), coupons_issued: coupons,
    coupons_redeemed: used, redemption_rate: redemption,
  } }
}

const rulesOf = (store: Store, shopId: ShopId) => store.all(cruiseRules, { shopId }).map(({ id, kind, enabled, trigger, action }) => ({
  id, rule_type: kind, rule_name: kinds[kind].name, enabled, trigger_config: trigger, action_config: action,
  total_triggered: store.count(aiLetters, { ruleId: id, result: 'sent' }), total_converted: effectsOf(store, shopId, '', eq(aiLetters.ruleId, id)).people,
}))

const ownRule = (call: MerchantCall<{ rule_id: Id }>) => call.store.first(cruiseRules, { id: call.number('rule_id'), shopId: call.ownShop.id }) ?? refuse('规则不存在')

function updateRule(call: MerchantCall<{ rule_id: Id; action_config?: unknown; trigger_config?: unknown }>) {
  const rule = ownRule(call)
  const action = converted(rule.action, call.field('action_config'))
  const fault = whyUnsound(action)
  if (fault) refuse(fault)
  const worth = ({ coupon_amount, min_amount, valid_days }: typeof action) => [coupon_amount, min_amount, valid_days].join()
  call.store.change(cruiseRules, rule.id, {
    trigger: converted(rule.trigger, call.field('trigger_config')), action,
    // Other terms are another coupon: what members hold keeps its own.
    ...worth(action) !== worth(rule.action ?? {}) && { couponId: null },
  })
}
