/*
 * Copies two preference entries into database tables, in a single transaction, and deletes them
 * from the preferences once it has committed. A failure before that leaves the source in place, so
 * a repeated run must not count anything twice. Entries that cannot be read are left out, so that
 * they do not stop the rest. The print logger runs this first in its queue, before it loads the
 * waiting prints.
 */
import { readList, readObject } from '#core/data/json.ts';
import { asObject, optional, required } from '#core/data/json-fields.ts';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { paperPrints } from '#core/db/tables/paper-prints.ts';
import { pendingPrints } from '#core/db/tables/pending-prints.ts';
import { upsertAll } from '#core/db/write.ts';
import type { PreferencesStore } from '#platform/preferences-store.ts';
import type { PendingPrint } from './pending-prints.ts';

const countsKey = 'documents.subject_prints';
const waitingKey = 'documents.pending_prints';

/**
 * Moves the prints that older versions kept in the preferences into the database. The preferences are written whole each time,
 * so each receipt took longer than the one before.
 */
export async function moveStoredPrints(preferences: PreferencesStore, database: Database): Promise<void> {
  const stored = [countsKey, waitingKey].filter((key) => preferences.read(key) !== undefined);
  if (stored.length === 0) return;
  const counts = Object.entries(readObject(preferences.read(countsKey)));
  await database.transaction(async (tx) => {
    // Where a row exists, the larger count wins instead of the sum. A stored 2 that meets the 2 of
    // an interrupted run stays 2, while adding would make it 4.
    await tx.batch([
      ...upsertAll(pendingPrints, readList(preferences.read(waitingKey), readPendingPrint)),
      // If the app ended before the preferences were cleared, this runs again.
      ...counts.flatMap(([subjectId, prints]) =>
        typeof prints === 'number'
          ? sql`INSERT INTO ${paperPrints} (subject_id, prints) VALUES (${subjectId}, ${Math.trunc(prints)})
                ON CONFLICT (subject_id) DO UPDATE SET prints = max(prints, excluded.prints)`
          : [],
      ),
    ]);
  });
  for (const key of stored) await preferences.delete(key);
}

/** Undefined for what cannot be read. */
function readPendingPrint(stored: unknown): PendingPrint | undefined {
  try {
    const json = asObject(stored);
    const printedAt = required(json, 'printed_at', 'text');
    // Without a valid date, the age in `reportPrints` would be NaN and the report given up at the
    // first `notYet`.
    if (Number.isNaN(Date.parse(printedAt))) return undefined;
    return {
      id: required(json, 'id', 'text'),
      tenantId: required(json, 'tenant_id', 'text'),
      caseId: required(json, 'case_id', 'text'),
      printKey: required(json, 'slug', 'text'),
      printedAt,
      channel: optional(json, 'channel', 'text') ?? 'device_print',
      size: optional(json, 'size', 'text') ?? null,
      locale: optional(json, 'locale', 'text') ?? null,
      printer: optional(json, 'printer', 'text') ?? null,
      secretPrinted: optional(json, 'secret_printed', 'flag') ?? false,
      attempts: Math.trunc(optional(json, 'attempts', 'number') ?? 0),
    };
  } catch {
    return undefined;
  }
}
