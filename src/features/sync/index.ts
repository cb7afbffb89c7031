// The screens and components that other features show, and the paths to them.

export { ResetLocalData } from './components/reset/reset-local-data.tsx';
export { SyncStatusPanel } from './components/status/sync-status-panel.tsx';
export { syncIssuesPath } from './paths.ts';
