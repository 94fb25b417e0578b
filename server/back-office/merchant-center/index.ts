/** What the merchant's own pages ask for: how the shop does, and how it is set up. */
import { area, get, post } from '../../core/area'
import { showCardStats } from './cards'
import { showDashboard } from './dashboard'
import { chooseIndustry, listIndustries, showFeatures } from './industry'
import { saveProfile, showProfile } from './settings'

declare module '../../core/calls' { interface Areas { desk: typeof desk } }
export const desk = area({
  quorvexBusinessDashboard: get(showDashboard),
  merchantDashboardProfile: get(showProfile),
  merchantDashboardUpdateProfile: post(saveProfile),
  cardStats: get(showCardStats),
  cardFeatureStatus: get(showFeatures),
  cardIndustryList: get(listIndustries),
  cardIndustrySet: post(chooseIndustry),
})
