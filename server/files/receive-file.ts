import { createHash } from 'node:crypto';
import { isValidId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { LARGEST_FILE } from '#core/files/images/prepare-image.ts';
import type { Member } from '../accounts/member.ts';
import type { ServerContext } from '../context.ts';
import { Refusal } from '../http/refusal.ts';
import { inShop } from '../in-shop.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { withHeldRights } from '../sync/rights/held-rights.ts';
import { nameOf } from './file-addresses.ts';
import { ownerOf } from './file-owners.ts';
import { imageSize } from './image-size.ts';

interface Upload {
  readonly id: string;
  readonly attachableType: string;
  readonly attachableId: string;
  readonly kind: string;
  readonly caption?: string | undefined;
}

/**
 * Stores a file that a device uploads, and tells the other devices. The same file may arrive more than once. `link`
 * writes further changes in the same transaction.
 */
export async function receiveFile(
  context: ServerContext,
  member: Member,
  upload: Upload,
  file: FormDataEntryValue | null,
  link: (shop: ShopWriter) => Promise<unknown> = async () => {},
): Promise<void> {
  const { database, files } = context;
  const { id, attachableType, attachableId } = upload;
  const { tenantId, userId, deviceId } = member;
  const kind = attachments.columns.kind.readCode?.(upload.kind);
  if (!isValidId(id) || !kind || !(file instanceof File) || file.size === 0) {
    throw new Refusal(422, 'validation_failed');
  }
  // No app uploads a logo, and the newest one would appear on all of the shop's documents.
  if (kind === 'logo') throw new Refusal(403, 'forbidden');
  if (!/^(image\/.+|application\/pdf)$/.test(file.type))
    throw new Refusal(415, 'attachment_unsupported_type');
  if (file.size > LARGEST_FILE) throw new Refusal(413, 'attachment_too_large');
  // The file may have been added by another member of the device, who could see more than its sender.
  const keepers = await withHeldRights(database, member, context.now());
  const { branchId, caseId } = await ownerOf(database, keepers, attachableType, attachableId);
  const bytes = new Uint8Array(await file.arrayBuffer());
  const checksumSha256 = createHash('sha256').update(bytes).digest('hex');

  const known = await database.first(sql`SELECT * FROM ${attachments} WHERE id = ${id}`, attachments);
  if (known) {
    if (known.tenantId === tenantId && known.checksumSha256 === checksumSha256) return;
    throw new Refusal(409, 'id_conflict');
  }
  const path = nameOf({ tenantId, id });
  await files.write(path, bytes);
  await inShop(context, tenantId, async (shop) => {
    await shop.create(attachments, {
      ...upload,
      kind,
      branchId,
      caseId,
      createdBy: userId,
      originDeviceId: deviceId,
      disk: 'local',
      path,
      checksumSha256,
      mime: file.type,
      sizeBytes: bytes.length,
      ...imageSize(bytes),
      // This server cannot resize pictures, so the picture is its own thumbnail.
      thumbnailPath: file.type.startsWith('image/') ? path : null,
      uploadStatus: 'uploaded',
      uploadedAt: shop.now,
      processedAt: shop.now,
    });
    await link(shop);
  });
}
