import { quotes } from '#core/db/tables/quotes.ts';
import { changesForServer } from '#core/sync/wire.ts';
import { noAnswer } from '#features/quotes/data/index.ts';
import type { PushOperation } from '../../sync/operation.ts';

/** Whoever reopens a quote forgets the answer to it. Its device says so in a word, without naming the columns. */
export function withForgottenAnswer(operation: PushOperation): PushOperation {
  if (operation.entity !== quotes.name || !operation.meta?.reopen) return operation;
  return { ...operation, changes: { ...operation.changes, ...changesForServer(quotes, noAnswer) } };
}
