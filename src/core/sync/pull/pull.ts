import type { Database, Transaction } from '#core/db/database.ts';
import type { SyncApi } from '../sync-api.ts';
import type { SyncClock } from '../sync-clock.ts';
import type { PullPage } from '../sync-messages.ts';
import { readState, writeState, writeStates } from '../sync-state.ts';
import type { WireRow } from '../wire.ts';
import { applyPage } from './apply-page.ts';
import { changeValuesOfRights } from './hide-values.ts';
import type { SkippedRow } from './pull-issues.ts';
import { addReshapeTables, tablesToReshape } from './reshape-tables.ts';

export interface PullContext {
  readonly database: Database;
  readonly api: SyncApi;
  readonly clock: SyncClock;
  /** For the first pull: copies the whole shop at once, where that is quicker. */
  readonly loadSnapshot?: ((context: PullContext) => Promise<unknown>) | undefined;
  /** Whether the pass has been given up, so that nothing more needs to arrive. */
  readonly isOver?: (() => boolean) | undefined;
  readonly skipped?: ((row: SkippedRow) => void) | undefined;
}

/** Takes over what changed in the shop since the last pull. Each page is stored whole or not at all. */
export async function pull(context: PullContext): Promise<void> {
  const { database, api, clock } = context;
  const copied = (await readState(database, 'snapshot_status')) === 'complete';
  if (!copied && !(await readState(database, 'pull_cursor'))) {
    if (!(await readState(database, 'snapshot_id'))) await meetServer(context);
    await context.loadSnapshot?.(context);
  }
  const fetchPage = async (cursor: string | undefined) => {
    const sentAt = clock.now();
    const page = await api.pull(cursor);
    return { page, sentAt, now: clock.now() };
  };
  let next = fetchPage(await readState(database, 'pull_cursor'));
  for (let more = true; more; ) {
    const { page, sentAt, now } = await next;
    more = page.hasMore;
    if (more) {
      // The server prepares the next page while this one is written. If that fails, the promise is never awaited: its error
      // must not count as unhandled.
      next = fetchPage(page.nextCursor);
      next.catch(() => {});
    }
    await takePage(context, page, sentAt, now);
  }
  await writeState(database, 'snapshot_status', 'complete');
}

/**
 * Learns the server's time and the member's rights. The first copy needs them beforehand: rights that change while it is made
 * can leave rows out of it, and only the earlier rights show that. Changes out of a backup need the time before they are sent.
 */
export async function meetServer({ database, api, clock }: PullContext): Promise<void> {
  const sentAt = clock.now();
  const page = await api.pull(undefined, ['branches']);
  const now = clock.now();
  await database.transaction((tx) => takeNews(tx, clock, page, { sentAt, now }));
}

async function takePage(
  { database, clock, skipped }: PullContext,
  page: PullPage,
  sentAt: number,
  now: number,
): Promise<void> {
  await database.transaction(
    async (tx) => {
      await applyPage(tx, page, { now, skipped });
      const progress = {
        pull_cursor: page.nextCursor,
        last_pull_at: now,
        server_issues_count: page.issuesCount,
      };
      // In parallel, which takes no longer than one of them.
      await Promise.all([writeStates(tx, progress), takeNews(tx, clock, page, { sentAt, now })]);
    },
    { moreFollows: page.hasMore },
  );
}

/** What each page tells besides rows: the server's time, and what the member may see. */
async function takeNews(
  tx: Transaction,
  clock: SyncClock,
  { serverTime, me }: PullPage,
  { sentAt, now }: { sentAt: number; now: number },
): Promise<void> {
  if (serverTime !== undefined) await clock.learn(tx, serverTime, sentAt, now);
  if (!me) return;
  const known = await readState(tx, 'me');
  const told = JSON.stringify(me);
  if (told === known) return;
  const before = known && (JSON.parse(known) as WireRow);
  await addReshapeTables(tx, tablesToReshape(before, me));
  await changeValuesOfRights(tx, before, me);
  const version = me.permissions_version;
  await writeStates(tx, {
    me: told,
    ...(Number.isInteger(version) && { permissions_version: Number(version) }),
  });
}
