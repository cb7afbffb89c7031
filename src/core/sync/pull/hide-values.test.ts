/*
 * Gives an outbox operation a server record and runs changeValuesOfRights once from no rights to
 * all and once the other way; both times only the status may remain.
 */
import { expect, it } from 'vitest';
import { permissions } from '#core/auth/permissions.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { testWriter } from '../test-writer.ts';
import { changeValuesOfRights } from './hide-values.ts';

it.each([
  ['shown', [], permissions],
  ['hidden', permissions, []],
])('forgets what came with a refusal once more of it is %s', async (_, before, after) => {
  const { db, writer } = testWriter();
  await writer.create(customers, { name: 'Amel' });
  // forgetServerRows goes by the entity's name alone, so the customer's operation can pass for one
  // of a sale without any sale being stored.
  await db.run(
    sql`UPDATE ${outboxOps} SET state = 'conflict', entity = 'sales', server_record = '{"status":"voided","margin":0}'`,
  );
  const rights = (held: readonly string[]) => ({ permissions: [...held] });
  await db.transaction((tx) => changeValuesOfRights(tx, rights(before), rights(after)));
  const refused = await db.first(sql`SELECT * FROM ${outboxOps}`, outboxOps);
  expect(refused?.serverRecord).toBe('{"status":"voided"}');
});
