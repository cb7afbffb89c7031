// What other features may use of this one.

export { ResetLocalData } from './components/reset/reset-local-data.tsx';
export { SyncStatusPanel } from './components/status/sync-status-panel.tsx';
export { syncIssuesPath } from './paths.ts';
