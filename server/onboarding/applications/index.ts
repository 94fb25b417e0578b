/** How a shop comes into the town and how it comes to be paid: applications with their documents and signatures. */
import { area, get, post, waitFor } from '../../core/area'
import type { Call } from '../../core/call'
import { keepDocument, mediaId, noteDocument, sendDocument } from './documents'
import { applicationCategories, applyForEntry, applyStatus } from './entry'
import { applyForPayment, applyWithAccount, latestStatus, statusOf } from './payment'
import { readBankCard, readIdCard, readLicense } from './recognition'
import { contractVersions, platformInfo, signContracts } from './signing'

declare module '../../core/calls' { interface Areas { applications: typeof applications } }
export const applications = area({
  merchantApplyStatus: get(applyStatus),
  merchantApplyCategories: get(applicationCategories),
  merchantApply: post(applyForEntry),

  contractVersions: get(contractVersions),
  contractPlatformInfo: get(platformInfo),
  contractBatchSign: post(signContracts),

  businessApply: post(applyWithAccount),
  onboardingApply: post(applyForPayment),
  onboardingMyLatest: get(latestStatus),
  onboardingQuery: get('/:id', statusOf),

  payMediaUpload: post(waitFor(keepDocument, (call: Call<{ type?: string }>, name) => ({ media_id: mediaId(noteDocument(call, name)), type: call.text('type') }))),
  ocrIdcard: readIdCard,
  ocrLicense: readLicense,
  ocrBusinessLicense: readLicense,
  ocrBankCard: readBankCard,
}, {
  'GET /media/documents/:address': sendDocument,
})
