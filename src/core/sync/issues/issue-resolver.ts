/*
 * Binds the database, the server API, the clock and a way to start a sync to resolveIssue, so that
 * callers pass just an operation and the answer chosen for it. What it returns resolves to whether
 * that settled the action.
 */
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { service } from '#core/providers/index.ts';
import type { OutboxOperation } from '../outbox.ts';
import { syncClockProvider } from '../sync-clock.ts';
import { syncApiProvider, syncEngineProvider } from '../sync-providers.ts';
import type { IssueAction } from './issue-actions.ts';
import { resolveIssue } from './resolve-issue.ts';

/** Settles an action that the server refused, by any of its operations: `await container.read(issueResolverProvider)(operation, 'retry')`. */
export const issueResolverProvider = service('issueResolver', (ref) => {
  const context = {
    database: ref.watch(appDatabaseProvider),
    api: ref.watch(syncApiProvider),
    clock: ref.read(syncClockProvider),
    // The engine is looked up at each call, not when the service is built.
    sync: () => ref.read(syncEngineProvider).requestSync(),
  };
  return (operation: OutboxOperation, action: IssueAction) => resolveIssue(context, operation, action);
});
