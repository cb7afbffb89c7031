import { ApiError, isOutOfReach } from '#core/api/api-error.ts';
import { boolean } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { openStates } from '#core/sync/outbox.ts';
import type { FileUpload } from '../attachment-api.ts';
import type { FilesContext } from '../files-context.ts';
import { SEAL_LENGTH } from '../seal.ts';

interface StoredFile extends FileUpload {
  readonly mime: string;
  /** The id of the row that the file belongs to. */
  readonly attachableId: string;
}

export type SendOutcome =
  | { readonly kind: 'waits' }
  | { readonly kind: 'sent'; readonly sealedSize: number }
  /** `final`: another try would fail too. */
  | { readonly kind: 'failed'; readonly code: string; readonly final: boolean };

/** Sends a file, unless the row that it belongs to has not reached the server yet. Throws if the server cannot be reached. */
export async function sendFile(
  { database, vault, api }: Pick<FilesContext, 'database' | 'vault' | 'api'>,
  tenantId: string,
  { attachableId, mime, ...upload }: StoredFile,
  finalStatuses: readonly number[],
): Promise<SendOutcome> {
  if (await waitsForItsRow(database, attachableId)) return { kind: 'waits' };
  const bytes = await vault.read(tenantId, upload.id, 'full');
  if (!bytes) return { kind: 'failed', code: 'file_missing', final: true };
  try {
    await api.upload(upload, { bytes, mime });
    return { kind: 'sent', sealedSize: bytes.length + SEAL_LENGTH };
  } catch (error) {
    if (isOutOfReach(error)) throw error;
    if (!(error instanceof ApiError)) return { kind: 'failed', code: 'upload_failed', final: false };
    const { code, status = 0 } = error;
    // The server is still working on the last try, which may succeed.
    const final = finalStatuses.includes(status) && code !== 'idempotency_in_progress';
    return { kind: 'failed', code, final };
  }
}

/**
 * Whether files must wait because the server does not have their row, or not its latest state. A refused row may still be sent
 * again.
 */
export async function waitsForItsRow(read: Reader, id: string): Promise<boolean> {
  const answer = await read.first(
    sql`SELECT EXISTS (
          SELECT 1 FROM ${outboxOps} WHERE entity_id = ${id}
            AND (state IN ${openStates} OR (op = 'create' AND state = 'rejected'))
        ) AS waits`,
    { waits: boolean() },
  );
  return answer?.waits ?? false;
}
