import { ApiError } from '#core/api/api-error.ts';
import { hasUnsentChanges, recoverInFlight } from './outbox.ts';
import { meetServer, type PullContext, pull } from './pull/pull.ts';
import { readAwaitedTables } from './pull/values-of-rights.ts';
import { type PushContext, push } from './push/push.ts';
import { topUpReferences } from './reference-numbers.ts';
import { OtherShopDataError } from './shop-database.ts';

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
  await clock.noticeChange(database);
  await checkClock(context);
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

/**
 * Work is dated by this device's clock, so the server is asked how wrong that is before it gets any. Its answer to the work
 * itself would come too late: if that is long under way, the server can't tell the delay from a clock that is behind.
 */
async function checkClock(context: ExchangeContext): Promise<void> {
  const { database, clock } = context;
  if (!(await hasUnsentChanges(database))) return;
  try {
    // Once more if the device fell asleep meanwhile. On a line that is always slow, the work is sent all the same.
    for (let tries = 0; tries < 2 && !(await clock.isConfirmed(database)); tries++) await meetServer(context);
  } catch (error) {
    // A server that fails at this may still take the work.
    if (!(error instanceof ApiError && error.kind === 'server')) throw error;
  }
}
