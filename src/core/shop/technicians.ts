import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { string, uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { users } from '#core/db/tables/users.ts';
import { liveBy } from '#core/providers/index.ts';

export interface Technician {
  readonly id: string;
  readonly name: string;
}

/** Everybody who works in the shop now, by name: a repair can be given to any of them. */
export const techniciansProvider = liveBy('technicians', syncSessionProvider, [], (ref, { tenantId }) =>
  ref.watch(appDatabaseProvider).watch((read) => listTechnicians(read, tenantId)),
);

export function listTechnicians(read: Reader, tenantId: string): Promise<Technician[]> {
  return read.all(
    sql`SELECT id, name FROM ${users} WHERE ${liveRowsOf(tenantId)} AND status = 'active' ORDER BY name`,
    { id: uuid(), name: string() },
  );
}
