/*
 * Checks one page of uploaded rows for one table and stores those that fit as JSON beside the
 * upload, not in the shop's tables. A row that does not fit is rejected alone; the others of its
 * page are kept. The outcomes follow the order of the rows.
 */
import type { JsonObject } from '#core/data/json.ts';
import { isValidId } from '#core/data/new-id.ts';
import type { Transaction } from '#core/db/database.ts';
import { checkIntegrity, upsertAll } from '#core/db/write.ts';
import { firstUploadTables } from '#core/sync/first-upload/first-upload-tables.ts';
import { referencesIn, storedFields, type WireRow } from '#core/sync/wire.ts';
import type { Member } from '../../accounts/member.ts';
import { uploadedRows } from '../../store/server-tables.ts';
import { foreignAmong } from '../refuse-foreign-rows.ts';

interface Page {
  readonly uploadId: string;
  /** The name of the table. */
  readonly name: string;
  readonly sent: readonly JsonObject[];
}

interface Outcome {
  readonly id: unknown;
  readonly outcome: 'accepted' | 'rejected';
}

/** Stores uploaded rows until the upload is complete. Rows that arrive twice are stored once. */
export async function keepRows(
  tx: Transaction,
  { tenantId }: Member,
  { uploadId, name, sent }: Page,
): Promise<Outcome[]> {
  const table = firstUploadTables.find((one) => one.name === name);
  if (!table) return sent.map(({ id }) => ({ id, outcome: 'rejected' }));
  const rows = sent as readonly WireRow[];
  // Asked once for the page, so that fits needs no query per row.
  const foreign = await foreignAmong(
    tx,
    tenantId,
    rows.flatMap((row) => referencesIn(table, row)),
  );
  const fits = (row: WireRow): boolean => {
    if (row.tenant_id !== tenantId || typeof row.id !== 'string' || !isValidId(row.id)) return false;
    if (referencesIn(table, row).some((id) => foreign.has(id))) return false;
    try {
      // A row is rejected both when the check reports something and when reading or checking it
      // throws.
      return Object.keys(checkIntegrity(table, storedFields(table, row), true)).length === 0;
    } catch {
      return false;
    }
  };
  const kept = rows.filter(fits);
  await tx.batch(
    upsertAll(
      uploadedRows,
      kept.map((row) => ({ uploadId, tableName: name, rowId: String(row.id), row: JSON.stringify(row) })),
    ),
  );
  // Holds the row objects, not their ids: a good and a bad row with the same id each get their own
  // outcome.
  const isKept = new Set<unknown>(kept);
  return rows.map((row) => ({ id: row.id, outcome: isKept.has(row) ? 'accepted' : 'rejected' }));
}
