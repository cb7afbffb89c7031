// For the data and screens of other features, and for the server. No screen loads with it.

export { overrunThresholdSetting } from './bill/live-price.ts';
export {
  type CaseSummary,
  caseDeviceLine,
  caseDisplayReference,
  countCases,
  readCases,
} from './case-summary.ts';
export { changeCase, type StoredCase } from './change-case.ts';
export { customerCasesProvider } from './customer/customer-cases.ts';
export { type CustomerDevice, customerDevicesProvider } from './customer/customer-devices.ts';
export {
  type FunctionalChecks,
  functionalChecksIn,
  functionalChecksJson,
  readFunctionalChecks,
} from './device/functional-checks.ts';
export { hasSerial } from './device/serial-key.ts';
export { daysLate } from './lateness.ts';
export { everyActiveCase } from './lists/active-case-view.ts';
export { amongActive } from './lists/active-cases.ts';
export { readScannedCode } from './lookup/scanned-code.ts';
export { InvalidTransition } from './workflow/move-case-status.ts';

// Also used by the server.

export { billingTermsOf, type CaseContent, caseFigures } from './bill/case-figures.ts';
export { billByTodaysTerms } from './bill/terms-of-today.ts';
export { type DeviceInput, deviceColumns } from './device/device-input.ts';
export { isMistypedImei } from './device/imei.ts';
export { withUsedParts } from './edits/used-parts.ts';
export { promisedTime } from './intake/promised-time.ts';
export { newTrackingToken } from './intake/tracking-token.ts';
export { unfinishedStatuses } from './lateness.ts';
export { uncollectedDaysSetting } from './lists/active-cases.ts';
export { withoutTokens } from './notes/mentions.ts';
export { piecesByPart, readReserved } from './reservations/reserved-parts.ts';
export { type TimelineKind, timelineKinds } from './timeline/timeline-event.ts';
export {
  type CaseCommand,
  canComeBack,
  canStillBePriced,
  isTransitionAllowed,
} from './workflow/case-transitions.ts';
export { statusTimes } from './workflow/status-times.ts';
export { warrantyGiven } from './workflow/warranty.ts';
