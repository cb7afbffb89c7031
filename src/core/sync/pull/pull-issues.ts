import type { Transaction } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { pullIssues } from '#core/db/tables/pull-issues.ts';
import { WireFormatError, type WireRow } from '../wire.ts';

/** A row from the server that this device could not store. */
export interface SkippedRow {
  readonly table: string;
  readonly id: string;
  readonly reason: string;
  readonly error: unknown;
}

export interface PullIssues {
  stored(table: SyncedTable, row: WireRow): void;
  failed(table: SyncedTable, row: WireRow, kind: 'row' | 'tombstone', error: unknown): void;
  save(): Promise<void>;
}

/** Keeps the list of rows that could not be stored: an issue goes when its row comes through. */
export async function watchIssues(
  tx: Transaction,
  now: number,
  skipped: (row: SkippedRow) => void = () => {},
): Promise<PullIssues> {
  const known = new Set(
    (await tx.all(sql`SELECT * FROM ${pullIssues}`, pullIssues)).map(
      (issue) => issue.entity + issue.entityId,
    ),
  );
  const statements: Sql[] = [];
  return {
    stored(table, row) {
      const id = idOf(row);
      if (!known.has(table.name + id)) return;
      statements.push(sql`DELETE FROM ${pullIssues} WHERE entity = ${table.name} AND entity_id = ${id}`);
    },
    failed(table, row, kind, error) {
      const reason = reasonOf(error);
      const version = Number.isInteger(row.sync_version) ? Number(row.sync_version) : null;
      statements.push(
        sql`INSERT INTO ${pullIssues} (entity, entity_id, kind, reason, sync_version, first_seen_at, last_seen_at, occurrences)
            VALUES (${table.name}, ${idOf(row)}, ${kind}, ${reason}, ${version}, ${now}, ${now}, 1)
            ON CONFLICT (entity, entity_id) DO UPDATE SET kind = excluded.kind, reason = excluded.reason,
              sync_version = excluded.sync_version, last_seen_at = excluded.last_seen_at, occurrences = occurrences + 1`,
      );
      skipped({ table: table.name, id: idOf(row), reason, error });
    },
    save: () => tx.batch(statements),
  };
}

function idOf(row: WireRow): string {
  return typeof row.id === 'string' ? row.id : '';
}

/** What was wrong, without the row's contents. */
function reasonOf(error: unknown): string {
  if (!(error instanceof Error)) return typeof error;
  // The name under which the first versions stored this error.
  return error instanceof WireFormatError ? `FormatException: ${error.message}` : error.name;
}
