import { sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { operations } from '../../store/server-tables.ts';
import type { SimulatedDevice, SimulatedServer } from '../simulated-device.ts';

/** Error codes for changes that the app should not have offered. */
const notOffered = [
  'permission_denied',
  'branch_not_allowed',
  'discount_limit_exceeded',
  'sync_op_unsupported',
  'sync_field_not_writable',
];

/**
 * Changes that a device believes were accepted but the server does not have, changes that are still waiting, refused
 * new rows, and refusals of changes that the app should not have offered.
 */
export async function lostWrites(
  server: SimulatedServer,
  devices: readonly SimulatedDevice[],
): Promise<string[]> {
  const taken = await server.database.all(
    sql`SELECT * FROM ${operations} WHERE status = 'applied'`,
    operations,
  );
  const ids = new Set(taken.map(({ opId }) => opId));
  const faults: string[] = [];
  for (const { database } of devices) {
    for (const { opId, state, op, entity, errorCode } of await database.all(
      sql`SELECT * FROM ${outboxOps}`,
      outboxOps,
    )) {
      if (state === 'applied' && !ids.has(opId)) faults.push(`lost: ${op} ${entity}`);
      if (state === 'pending' || state === 'in_flight') faults.push(`never sent: ${op} ${entity}`);
      if (errorCode && notOffered.includes(errorCode)) faults.push(`not allowed: ${op} ${entity}`);
      // Ids are unique, so the server must have carried out the same operation twice.
      if (op === 'create' && state === 'conflict') faults.push(`done twice: ${op} ${entity}`);
    }
  }
  return faults;
}
