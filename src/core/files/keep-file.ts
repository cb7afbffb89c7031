import type { NewRow } from '#core/db/table.ts';
import type { attachments } from '#core/db/tables/attachments.ts';
import { SyncSessionMissing } from '#core/sync/shop-rows.ts';
import type { FilesContext } from './files-context.ts';
import { type ImageTreatment, type PreparedFile, prepareImage } from './images/prepare-image.ts';

/** What a file belongs to, and its role there. */
export interface AttachmentPurpose {
  readonly attachableType: 'case' | 'case_item' | 'expense' | 'used_device';
  readonly attachableId: string;
  readonly kind: 'photo_intake' | 'signature_pickup' | 'signature_intake' | 'id_document' | 'expense_receipt';
  readonly caseId?: string;
  readonly caption?: string;
  readonly originalName?: string;
}

interface KeptFile {
  /** The file's row, without the columns that say what it belongs to. */
  readonly row: Omit<NewRow<typeof attachments>, 'kind'>;
  /** The size on the disk, and below that of the thumbnail, if there is one. */
  readonly size: number;
  readonly thumbSize: number | undefined;
}

/** Seals a file on this device, and returns the row that describes it. */
export async function keepFile(
  { vault, render, session, deviceId, now }: FilesContext,
  id: string,
  file: PreparedFile,
  treatment: ImageTreatment,
): Promise<KeptFile> {
  const member = session();
  if (!member) throw new SyncSessionMissing();
  const { tenantId, userId, branchId = null } = member;
  // Photos from a form are already prepared, which happens while it is being filled in.
  const prepared = file.thumb ? file : await prepareImage(render, file, treatment);
  const { bytes, mime, thumb, width = null, height = null } = prepared;
  const [size, thumbSize] = await Promise.all([
    vault.write(tenantId, id, 'full', bytes),
    thumb && vault.write(tenantId, id, 'thumb', thumb),
  ]);
  const madeAt = now();
  const row = {
    id,
    tenantId,
    branchId,
    createdBy: userId,
    updatedBy: userId,
    createdAt: madeAt,
    updatedAt: madeAt,
    originDeviceId: await deviceId(),
    mime,
    sizeBytes: bytes.length,
    width,
    height,
  };
  return { row, size, thumbSize };
}
