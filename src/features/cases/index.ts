// What other features may use of this one.

export {
  type CaseSummary,
  caseDeviceLine,
  caseDisplayReference,
  isCaseOverdue,
  readCases,
} from './data/case-summary.ts';
export { customerCasesProvider } from './data/customer/customer-cases.ts';
export { type CustomerDevice, customerDevicesProvider } from './data/customer/customer-devices.ts';
export { type CaseDetail, caseDetailProvider } from './data/detail/case-detail.ts';
export { CaseMissing, writeCase } from './data/write-case.ts';
export { CaseCard } from './parts/case-card.tsx';
export { CaseReference } from './parts/case-reference.tsx';
export { CaseStatusBadge } from './parts/case-status-badge.tsx';
export { casePath, newCaseOfPath } from './paths.ts';
