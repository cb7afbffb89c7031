import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pendingItemSecrets } from '#core/db/tables/pending-item-secrets.ts';
import { isRefused } from '#core/files/item-secrets/refused-codes.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

// The server keeps unlock codes. This device only knows which of those typed here have not arrived there.

/** A code is `waiting` to be sent, or was `refused` by the server and has to be typed again. */
type PendingSecretState = 'waiting' | 'refused';

/** The codes of a repair that are not with the server, by the device's id. */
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
