import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pendingItemSecrets } from '#core/db/tables/pending-item-secrets.ts';
import { isRefused } from '#core/files/item-secrets/pending-item-secrets.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

// What this device knows of unlock codes that it was given: only the server can show them again.

/** A code that is not with the server: on its way, or refused until somebody types it again. */
type PendingSecretState = 'waiting' | 'refused';

/** Of a repair, by device. */
export const casePendingSecretsProvider = queryOfCase('casePendingSecrets', new Map(), readPendingSecrets);

async function readPendingSecrets(
  read: Reader,
  { tenantId }: OfShop,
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
