import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { pendingItemSecrets } from '#core/db/tables/pending-item-secrets.ts';
import { isRefused } from '#core/files/item-secrets/pending-item-secrets.ts';
import { queryOfCase } from '#core/shop/case-viewer.ts';

// What this device knows of unlock codes: that there is one. Only the server can show it.

/** The devices of a repair whose unlock code the server has. */
export const caseSecretItemsProvider = queryOfCase('caseSecretItems', new Set<string>(), listSecretItems);

async function listSecretItems(read: Reader, tenantId: string, caseId: string): Promise<ReadonlySet<string>> {
  const rows = await read.all(
    sql`SELECT s.case_item_id FROM ${itemSecrets} s JOIN ${caseItems} i ON i.id = s.case_item_id
        WHERE i.case_id = ${caseId} AND ${liveRowsOf(tenantId, 's')}`,
    pick(itemSecrets, 'caseItemId'),
  );
  return new Set(rows.map(({ caseItemId }) => caseItemId));
}

/** A code that is not with the server: on its way, or refused until somebody types it again. */
export type PendingSecretState = 'waiting' | 'refused';

/** Of a repair, by device. */
export const casePendingSecretsProvider = queryOfCase('casePendingSecrets', new Map(), readPendingSecrets);

async function readPendingSecrets(
  read: Reader,
  tenantId: string,
  caseId: string,
): Promise<ReadonlyMap<string, PendingSecretState>> {
  const rows = await read.all(
    sql`SELECT * FROM ${pendingItemSecrets} WHERE tenant_id = ${tenantId} AND case_id = ${caseId}`,
    pendingItemSecrets,
  );
  return new Map(
    rows.map(({ caseItemId, lastError }) => [caseItemId, isRefused(lastError) ? 'refused' : 'waiting']),
  );
}
