import type { Transaction, Writer } from '#core/db/database.ts';
import { joined, Sql, sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { writeNames } from '../sync-state.ts';
import type { WireRow } from '../wire.ts';
import { readReshapeTables } from './reshape-tables.ts';
import { readTablesToReveal, type Values, valuesOfRights } from './values-of-rights.ts';

/** Removes what the member may not see, and notes what they may see now. */
export async function changeValuesOfRights(
  tx: Transaction,
  before: WireRow | '' | undefined,
  after: WireRow,
): Promise<void> {
  const { lost, won } = valuesOfRights(before, after);
  await hideValues(tx, lost);
  const changed = [...lost, ...won].map(({ table }) => table.name);
  if (changed.length > 0) await tx.run(forgetServerRows(changed));
  const whole = await readReshapeTables(tx);
  const names = [...(await readTablesToReveal(tx)), ...won.map(({ table }) => table.name)];
  await writeNames(
    tx,
    'reveal_tables',
    names.filter((name) => !whole.includes(name)),
  );
}

async function hideValues(write: Writer, lost: readonly Values[]): Promise<void> {
  if (lost.length === 0) return;
  const column = (name: string) => new Sql(`"${name}"`);
  await write.batch(
    lost.map(({ table, names }) => {
      const emptied = joined(
        names.map((name) => sql`${column(name)} = NULL`),
        ', ',
      );
      const isTold = joined(
        names.map((name) => sql`${column(name)} IS NOT NULL`),
        ' OR ',
      );
      // A row without a version was never sent: only this device has its values.
      return sql`UPDATE ${table} SET ${emptied} WHERE (${isTold}) AND sync_version > 0`;
    }),
  );
}

/** Server rows that came with refusals show what the member's rights allowed then, not what they do now. Only their status is kept. */
export function forgetServerRows(names: readonly string[]): Sql {
  return sql`UPDATE ${outboxOps} SET server_record = json_object('status', json_extract(server_record, '$.status'))
             WHERE entity IN ${names} AND server_record IS NOT NULL`;
}
