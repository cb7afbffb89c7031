import { sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { operations } from '../../store/server-tables.ts';
import type { SimulatedDevice, SimulatedServer } from '../simulated-device.ts';

/** Why the server refuses what the app should have offered to nobody, or not to this member. */
const notOffered = [
  'permission_denied',
  'branch_not_allowed',
  'discount_limit_exceeded',
  'sync_op_unsupported',
  'sync_field_not_writable',
];

/**
 * Operations that a device believes accepted and the server never took, those that still wait, refused new rows, and what
 * the app offered to somebody whom the server does not let do it.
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
      // Nobody else can have made a row of this id, so the shop has met its own first answer.
      if (op === 'create' && state === 'conflict') faults.push(`done twice: ${op} ${entity}`);
    }
  }
  return faults;
}
