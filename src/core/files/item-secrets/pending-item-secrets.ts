import { ApiError, type ApiErrorKind, isOutOfReach } from '#core/api/api-error.ts';
import { boolean } from '#core/db/column.ts';
import type { Database, Reader, Writer } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { pendingItemSecrets } from '#core/db/tables/pending-item-secrets.ts';
import { insert, update } from '#core/db/write.ts';
import { waitsForItsRow } from '../uploads/send-file.ts';
import { codeEndsAt } from './code-lifetime.ts';
import type { ItemSecret, ItemSecretApi } from './item-secret-api.ts';
import { isRefused, type Refusal } from './refused-codes.ts';

// Unlock codes are sent separately from their rows, since only the server stores them for good. Until it has a code, this
// device holds the only copy.

/** Why a code has not been delivered yet, as it is stored. */
type PendingSecretError = 'offline' | 'not_found' | Refusal | 'other' | typeof notSeenYet;

/** The code was sent. Before it is deleted here, the sync has to bring the row that the server makes of it. */
const notSeenYet = 'not_seen_yet';

const errorsByKind: Partial<Record<ApiErrorKind, PendingSecretError>> = {
  network: 'offline',
  timeout: 'offline',
  notFound: 'not_found',
  forbidden: 'forbidden',
  validation: 'invalid',
};

/** Replaces a refused code with the one that was typed now, which is sent like a new one. Without one, the entry is deleted. */
export async function retypeItemSecret(
  write: Writer,
  caseItemId: string,
  typed: ItemSecret | undefined,
): Promise<void> {
  const itsEntry = sql`case_item_id = ${caseItemId}`;
  const retyped = typed && { secretType: typed.type, secretValue: typed.value, attempts: 0, lastError: null };
  await write.run(
    retyped
      ? update(pendingItemSecrets, retyped, itsEntry)
      : sql`DELETE FROM ${pendingItemSecrets} WHERE ${itsEntry}`,
  );
}

export interface NewItemSecret {
  readonly tenantId: string;
  readonly caseId: string;
  readonly caseItemId: string;
  readonly createdAt: number;
}

/** Stores the code of a device that had none, to be sent like one from the intake. */
export async function addItemSecret(
  write: Writer,
  device: NewItemSecret,
  { type: secretType, value: secretValue }: ItemSecret,
): Promise<void> {
  await write.run(insert(pendingItemSecrets, { ...device, secretType, secretValue }));
}

interface Situation {
  readonly tenantId: string;
  /** Whether the sync brings this member what the server makes of a code. */
  readonly seesCodes: boolean;
  /** Whether this member may store codes, also one that the server has refused to a colleague. */
  readonly storesCodes: boolean;
  readonly now: number;
}

/**
 * Sends the waiting codes, oldest first. Returns whether the server accepted any, as it then has new rows to fetch. Throws if
 * the server cannot be reached; the remaining codes wait.
 */
export async function sendItemSecrets(
  database: Database,
  api: ItemSecretApi,
  { tenantId, seesCodes, storesCodes, now }: Situation,
): Promise<boolean> {
  let isTaken = false;
  const waiting = await database.all(
    sql`SELECT * FROM ${pendingItemSecrets} WHERE tenant_id = ${tenantId} ORDER BY created_at, case_item_id`,
    pendingItemSecrets,
  );
  for (const { caseId, caseItemId, secretType, secretValue: value, attempts, lastError } of waiting) {
    const itsEntry = sql`case_item_id = ${caseItemId}`;
    if (await waitsForItsRow(database, caseItemId)) continue;
    const standing = await standingOf(database, caseItemId, now);
    // A refused code waits for somebody who may store it, or types it again, as long as the device still needs one.
    const isHeld = isRefused(lastError) && !(storesCodes && lastError === 'forbidden');
    if (standing === 'needed' && isHeld) continue;
    try {
      if (standing === 'needed' || (standing === 'elsewhere' && !isHeld)) {
        await api.save(caseId, caseItemId, { type: secretType, value });
        isTaken ||= lastError !== notSeenYet;
        if (standing === 'needed' && seesCodes) {
          await database.run(update(pendingItemSecrets, { lastError: notSeenYet }, itsEntry));
          continue;
        }
      }
      await database.run(sql`DELETE FROM ${pendingItemSecrets} WHERE ${itsEntry}`);
    } catch (error) {
      if (!(error instanceof ApiError)) throw error;
      const reason = errorsByKind[error.kind] ?? 'other';
      if (standing === 'elsewhere' && reason === 'not_found') {
        await database.run(sql`DELETE FROM ${pendingItemSecrets} WHERE ${itsEntry}`);
        continue;
      }
      await database.run(update(pendingItemSecrets, { attempts: attempts + 1, lastError: reason }, itsEntry));
      if (isOutOfReach(error)) throw error;
    }
  }
  return isTaken;
}

/**
 * A code is needed until its device is removed from the repair or has left long ago, or the server has a code for it.
 * `elsewhere`: this device no longer sees the repair, so only the server can tell.
 */
async function standingOf(
  read: Reader,
  caseItemId: string,
  now: number,
): Promise<'needed' | 'over' | 'elsewhere'> {
  const item = await read.first(
    sql`SELECT i.deleted_at IS NOT NULL OR coalesce(${codeEndsAt} <= ${now}, 0) OR EXISTS (
          SELECT 1 FROM ${itemSecrets} WHERE case_item_id = ${caseItemId} AND deleted_at IS NULL
        ) AS is_over
        FROM ${caseItems} i LEFT JOIN ${cases} c ON c.id = i.case_id WHERE i.id = ${caseItemId}`,
    { isOver: boolean() },
  );
  if (!item) return 'elsewhere';
  return item.isOver ? 'over' : 'needed';
}
