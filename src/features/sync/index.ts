// What other features may use of this one.

export { ResetLocalData } from './parts/reset/reset-local-data.tsx';
export { SyncStatusPanel } from './parts/status/sync-status-panel.tsx';
export { syncIssuesPath } from './paths.ts';
