/*
 * Books one delivery of 150 parts on a device and counts what the server has after a sync. It must
 * be the whole delivery or nothing.
 */
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { receiveStock } from '#features/parts/data/stock/receive-stock.ts';
import { openCounter } from '../testing/open-counter.ts';

// The second value is put into the SQL condition as it stands: 0 matches no row and leaves the
// outbox alone, 1 lets the last movement be spoiled.
it.each([
  ['all of it', 0, 150],
  ['none of it if one part is refused', 1, 0],
])('books a delivery of 150 parts as one: %s', async (_what, refused, booked) => {
  const counter = await openCounter();
  const ids = Array.from({ length: 150 }, (_, index) => `part-${index}`);
  await counter.stock(async (shop) => {
    for (const id of ids) await shop.create(parts, { id, name: id });
  });
  const { database, writer } = counter.device;
  const lines = ids.map((partId) => ({ partId, qty: 2, unitCost: 900 }));
  await writer.transaction(receiveStock, { lines });
  await database.run(sql`UPDATE ${outboxOps} SET changes = '{"qty":"two"}' WHERE ${refused} AND seq =
    (SELECT max(seq) FROM ${outboxOps} WHERE entity = 'stock_movements')`);
  await counter.sync();
  const received = sql`SELECT id FROM ${stockMovements} WHERE type = 'purchase'`;
  // Counts movements, one for each part, and not the 300 units delivered.
  expect(await counter.server.database.all(received, { id: stockMovements.columns.id })).toHaveLength(booked);
});
