// The screens and components that other features show, and the paths to them.

export { CaseCard } from './components/case-card.tsx';
export { CaseStatusBadge } from './components/case-status-badge.tsx';
export { DeviceKindField } from './components/device-kind-field.tsx';
export { FunctionalChecksPanel } from './components/functional-checks/functional-checks-panel.tsx';
export { FunctionalChecksSummary } from './components/functional-checks/functional-checks-summary.tsx';
export { CodeChips } from './components/intake-device/code-chips.tsx';
export { SampleBadge } from './components/sample-badge.tsx';
export { useCallbackTime } from './components/use-callback-time.ts';
export { activeCasesPath, casePath, lookUpPath } from './paths.ts';
export { showActiveCases } from './screens/active-cases/show-active-cases.ts';
export { beginRepair } from './screens/intake/begin-repair.ts';
export { usePaperScanner } from './screens/scan/use-paper-scanner.ts';
export { callBackOn } from './texts.ts';
