import type { SyncSession } from '#core/auth/session.ts';
import type { Database } from '#core/db/database.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { SyncClock } from './sync-clock.ts';
import { createSyncWriter, type SyncWriter, type WriterContext } from './sync-writer.ts';

interface TestWriter {
  readonly db: Database;
  readonly writer: SyncWriter;
  /** The shop's clock, which stands still until it is set: `time.now = 9`. */
  readonly time: { now: number };
}

/**
 * A writer to an empty shop on a device in memory, for tests of what a feature writes.
 *
 *     const { db, writer } = testWriter({ branchId: 'centre', now: 7 });
 *     await writer.transaction(createCustomer, { name: 'Amel', phones: [] });
 *     expect(await db.all(sql`SELECT * FROM ${customers}`, customers)).toMatchObject([{ name: 'Amel' }]);
 */
export function testWriter({
  now = Date.now(),
  author,
  ...session
}: Partial<SyncSession & TestWriter['time'] & Pick<WriterContext, 'author'>> = {}): TestWriter {
  const db = testDatabase();
  const time = { now };
  const writer = createSyncWriter({
    database: db,
    // Ids use the real time, so that they follow each other although the shop's clock stands still.
    clock: Object.assign(new SyncClock(Date.now), { shopNow: async () => time.now }),
    session: () => ({ tenantId: 'shop', userId: 'amel', branchId: undefined, ...session }),
    deviceId: async () => 'device',
    deviceCode: () => undefined,
    isOfflineSession: () => false,
    ...(author && { author }),
  });
  return { db, writer, time };
}
