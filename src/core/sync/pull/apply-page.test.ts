/*
 * Lets SQLite run out of pages while applyPage stores 1000 customers, and checks that the
 * transaction leaves neither rows nor a new cursor behind.
 */
import { expect, it, vi } from 'vitest';
import { openDatabase } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import { readState, writeState } from '../sync-state.ts';
import { applyPage } from './apply-page.ts';

it.each([40, 150])(
  'takes over a page whole or not at all when the disk has room for %i more pages',
  async (room) => {
    const engine = openSqlCipher({ file: ':memory:', memorySecurity: false });
    const db = openDatabase(engine);
    await countRows(db, sql`${customers}`);
    const [size] = await engine.execute([{ sql: 'PRAGMA page_count' }]);
    // The limit is set relative to the pages already in use, so the room left is the same however
    // large the empty schema is.
    await engine.execute([{ sql: `PRAGMA max_page_count = ${Number(size!.rows[0]![0]) + room}` }]);
    const at = '2026-01-01T00:00:00Z';
    // At 200 rows a stretch these make five batches, so one may be in preparation while another is
    // being written.
    const rows = Array.from({ length: 1000 }, (_, index) => ({
      id: `c${index}`,
      tenant_id: 'shop',
      name: 'Yasmine'.repeat(40),
      sync_version: index,
      created_at: at,
      updated_at: at,
    }));
    const skipped = vi.fn();
    const taken = db.transaction(async (tx) => {
      await applyPage(
        tx,
        { changes: { customers: rows }, tombstones: {}, evictions: {} },
        { now: 1, skipped },
      );
      await writeState(tx, 'pull_cursor', 'next');
    });
    await expect(taken).rejects.toThrow('disk is full');
    // A cursor that moved on without its rows would make the next pull pass over them.
    expect([await countRows(db, sql`${customers}`), await readState(db, 'pull_cursor')]).toEqual([
      0,
      undefined,
    ]);
    // A full disk is no fault of a row: storeTogether throws it on instead of noting the rows as
    // issues.
    expect(skipped).not.toHaveBeenCalled();
  },
);
