/*
 * Takes uploaded files from members and hands out addresses that open stored ones. The upload
 * routes turn a form into a description of the file and its owner row, then leave the rest to
 * `receiveFile`; seller documents and receipts also pass it a callback that writes the file's id
 * into their row. The read routes put the member through `ownerOf` before they call `addressOf`.
 * That order matters, because an address opens for whoever holds it.
 */
import { type Context, Hono } from 'hono';
import { newId } from '#core/data/new-id.ts';
import { readRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { repairSeenBy } from '../cases/may-see-repair.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { Refusal } from '../http/refusal.ts';
import { addressOf } from './file-addresses.ts';
import { ownerOf } from './file-owners.ts';
import { receiveFile } from './receive-file.ts';

/** Takes in photos, signatures and documents from devices, and sends them to the others. */
export function fileCalls(context: ServerContext): Hono<MemberCall> {
  const { database } = context;

  /** The seller's identity document and signature each have their own address and column. */
  const receiveSellerDocument =
    (kind: string, column: 'sellerIdAttachmentId' | 'sellerSignatureId') =>
    async (c: Context<MemberCall>) => {
      const form = await c.req.formData();
      const id = textIn(form, 'id');
      const attachableId = c.req.param('id')!;
      // The route fixes type and kind, so the form supplies only the id and the file.
      const upload = { id, attachableType: 'used_device', attachableId, kind };
      await receiveFile(context, c.get('member'), upload, form.get('file'), (shop) =>
        shop.update(usedDevices, attachableId, { [column]: id }),
      );
      return c.json({ id });
    };

  return new Hono<MemberCall>()
    .post('/attachments', async (c) => {
      const form = await c.req.formData();
      // Missing fields become empty text here, except the caption, which becomes `undefined`.
      const upload = {
        id: textIn(form, 'id'),
        attachableType: textIn(form, 'attachable_type'),
        attachableId: textIn(form, 'attachable_id'),
        kind: textIn(form, 'kind'),
        caption: textIn(form, 'caption') || undefined,
      };
      await receiveFile(context, c.get('member'), upload, form.get('file'));
      return c.json({ id: upload.id });
    })
    .get('/attachments/:id', async (c) => {
      const id = c.req.param('id');
      const member = c.get('member');
      const file = await readRow(database, attachments, member.tenantId, id);
      if (!file) throw new Refusal(404, 'not_found');
      // `ownerOf` throws by itself when the member may not see the owner row. Its `caseId` is null
      // for expenses, parts and used devices, so the check of the repair applies only to files of
      // a case or its items.
      const { caseId } = await ownerOf(database, member, file.attachableType, file.attachableId);
      if (caseId) await repairSeenBy(database, member, caseId);
      const url = addressOf(c, context, id);
      return c.json({ url, thumbnail_url: file.thumbnailPath && url });
    })
    .post('/used-devices/:id/seller-id-photo', receiveSellerDocument('id_document', 'sellerIdAttachmentId'))
    .post(
      '/used-devices/:id/seller-signature',
      receiveSellerDocument('signature_intake', 'sellerSignatureId'),
    )
    .get('/used-devices/:id', async (c) => {
      const id = c.req.param('id');
      // Called only for its refusals. The query below looks by id alone, so this call is what
      // keeps out other tenants and members without the right.
      await ownerOf(database, c.get('member'), 'used_device', id);
      const device = await database.first(sql`SELECT * FROM ${usedDevices} WHERE id = ${id}`, usedDevices);
      const linkTo = (document: string | null | undefined) =>
        document ? { url: addressOf(c, context, document) } : null;
      return c.json({
        seller_id_photo: linkTo(device?.sellerIdAttachmentId),
        seller_signature: linkTo(device?.sellerSignatureId),
      });
    })
    .post('/expenses/:id/receipt', async (c) => {
      const member = c.get('member');
      const attachableId = c.req.param('id');
      const expense = await database.first(
        sql`SELECT * FROM ${expenses} WHERE id = ${attachableId} AND tenant_id = ${member.tenantId}`,
        expenses,
      );
      // The device chose the receipt's id when it recorded the expense.
      const id = expense?.receiptAttachmentId ?? newId();
      const upload = { id, attachableType: 'expense', attachableId, kind: 'expense_receipt' };
      const file = (await c.req.formData()).get('file');
      // The id is written even if the expense already names it, so a receipt with a new id gets
      // linked in the same way.
      await receiveFile(context, member, upload, file, (shop) =>
        shop.update(expenses, attachableId, { receiptAttachmentId: id }),
      );
      return c.json({ id });
    });
}

/**
 * A missing field and a file sent in place of text both give an empty string.
 */
function textIn(form: FormData, field: string): string {
  const value = form.get(field);
  return typeof value === 'string' ? value : '';
}
