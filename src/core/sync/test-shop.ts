import type { SyncSession } from '#core/auth/session.ts';
import type { Database } from '#core/db/database.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { SyncClock } from './sync-clock.ts';
import { createSyncWriter, type SyncWriter } from './sync-writer.ts';

/**
 * An empty shop on a device in memory, for tests of what a feature writes.
 *
 *     const { db, writer } = testShop({ branchId: 'centre' });
 *     await writer.transaction((tx) => createCustomer(tx, { name: 'Amel', phones: [] }, now));
 *     expect(await db.all(sql`SELECT * FROM ${customers}`, customers)).toMatchObject([{ name: 'Amel' }]);
 */
export function testShop(session: Partial<SyncSession> = {}): { db: Database; writer: SyncWriter } {
  const db = testDatabase();
  const writer = createSyncWriter({
    database: db,
    now: Date.now,
    clock: new SyncClock(Date.now),
    session: () => ({ tenantId: 'shop', userId: 'amel', branchId: undefined, ...session }),
    deviceId: async () => 'device',
    isOfflineSession: () => false,
  });
  return { db, writer };
}
