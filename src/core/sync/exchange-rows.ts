import { ApiError } from '#core/api/api-error.ts';
import type { Reader } from '#core/db/database.ts';
import { recoverInFlight } from './outbox.ts';
import { meetServer, type PullContext, pull } from './pull/pull.ts';
import { readAwaitedTables } from './pull/values-of-rights.ts';
import { type PushContext, push } from './push/push.ts';
import { topUpReferences } from './reference-numbers.ts';
import { OtherShopDataError } from './shop-database.ts';
import { readStateNumber } from './sync-state.ts';

export interface ExchangeContext extends PushContext, PullContext {
  /** Whether the data on this device belong to the signed-in shop. Fails when that cannot be told. */
  readonly ownsLocalData: () => Promise<boolean>;
}

/** One pass of the sync: sends what was changed here, then fetches what was changed elsewhere. */
export async function exchangeRows(context: ExchangeContext): Promise<void> {
  const { database, api, clock, skipped, ownsLocalData } = context;
  if (!(await ownsLocalData())) throw new OtherShopDataError();
  // Operations that were on their way when the app was closed, or when the last pass broke off.
  await recoverInFlight(database);
  // The operations of a restored backup have correct times. Before this device sends them, it has to learn how wrong its own
  // clock is. So does a device whose clock has lost the time.
  await clock.noticeChange(database);
  if ((await clock.isLost(database)) || !(await knowsTime(database))) await meetServer(context);
  let failure: ApiError | undefined;
  const send = () =>
    push(context).catch((error: unknown) => {
      // A server that fails on this device's changes can still send those of others. So can one that never gets them, because
      // something on the way refuses them.
      if (!(error instanceof ApiError)) throw error;
      if (error.code === 'not_from_server') failure = new ApiError('server', error.code);
      else if (error.kind === 'server') failure = error;
      else throw error;
    });
  await send();
  await pull(context);
  if ((await readAwaitedTables(database)).length > 0) {
    const { fetchAgain } = await import('./pull/fetch-again.ts');
    // After a change of member this may take a while. What somebody does meanwhile is sent all the same.
    await fetchAgain({ database, api, now: clock.now, skipped, meanwhile: send });
  }
  // Should this fail, the device uses up the numbers it has, and then adds its own code to them.
  await topUpReferences(database, api, clock.now).catch(() => {});
  if (failure) throw failure;
}

async function knowsTime(read: Reader): Promise<boolean> {
  const isRestored = (await readStateNumber(read, 'restored_seq')) !== undefined;
  return !isRestored || (await readStateNumber(read, 'clock_offset_ms')) !== undefined;
}
