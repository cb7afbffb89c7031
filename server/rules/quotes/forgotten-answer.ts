import { quotes } from '#core/db/tables/quotes.ts';
import { changesForServer } from '#core/sync/wire.ts';
import { noAnswer } from '#features/quotes/data/index.ts';
import type { PushOperation } from '../../sync/operation.ts';

/** Reopening a quote removes the customer's answer. Devices only send `reopen`, so the columns are added here. */
export function withForgottenAnswer(operation: PushOperation): PushOperation {
  if (operation.entity !== quotes.name || !operation.meta?.reopen) return operation;
  return { ...operation, changes: { ...operation.changes, ...changesForServer(quotes, noAnswer) } };
}
