// What other features may use of this one.

export { CaseCard } from './components/case-card.tsx';
export { CaseStatusBadge } from './components/case-status-badge.tsx';
export { DeviceKindField } from './components/device-kind-field.tsx';
export { FunctionalChecksPanel } from './components/functional-checks/functional-checks-panel.tsx';
export { FunctionalChecksSummary } from './components/functional-checks/functional-checks-summary.tsx';
export { CodeChips } from './components/intake-device/code-chips.tsx';
export { useCallbackTime } from './components/use-callback-time.ts';
export { overrunThresholdSetting } from './data/bill/live-price.ts';
export {
  type CaseSummary,
  caseDeviceLine,
  caseDisplayReference,
  countCases,
  readCases,
} from './data/case-summary.ts';
export { changeCase } from './data/change-case.ts';
export { customerCasesProvider } from './data/customer/customer-cases.ts';
export { type CustomerDevice, customerDevicesProvider } from './data/customer/customer-devices.ts';
export {
  type FunctionalChecks,
  functionalChecksIn,
  functionalChecksJson,
  readFunctionalChecks,
} from './data/device/functional-checks.ts';
export { isMistypedImei } from './data/device/imei.ts';
export { serialKey } from './data/device/serial-key.ts';
export { refuseIfOver } from './data/edits/refuse-if-over.ts';
export { daysLate } from './data/lateness.ts';
export { everyActiveCase } from './data/lists/active-case-view.ts';
export { amongActive, uncollectedDaysSetting } from './data/lists/active-cases.ts';
export { readScannedCode } from './data/lookup/scanned-code.ts';
export { InvalidTransition } from './data/workflow/move-case-status.ts';
export { casePath, lookUpPath } from './paths.ts';
export { showActiveCases } from './screens/active-cases/show-active-cases.ts';
export { beginRepair } from './screens/intake/begin-repair.ts';
export { callBackOn } from './texts.ts';
