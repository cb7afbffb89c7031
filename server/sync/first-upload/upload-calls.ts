/*
 * Serves the three calls of an upload: start creates it, rows fills it page by page, and complete
 * moves it into the shop. The upload's record links them: later calls name its id, and its report
 * is null until completion. A shop has one upload at a time, since a new start deletes the
 * previous one.
 */
import { Hono } from 'hono';
import { isJsonObject } from '#core/data/json.ts';
import { required } from '#core/data/json-fields.ts';
import { newId } from '#core/data/new-id.ts';
import type { Transaction } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { insert, update } from '#core/db/write.ts';
import type { Member } from '../../accounts/member.ts';
import type { MemberCall, ServerContext } from '../../context.ts';
import { jsonBody } from '../../http/json-body.ts';
import { Refusal } from '../../http/refusal.ts';
import { inShop } from '../../in-shop.ts';
import { uploadedRows, uploads } from '../../store/server-tables.ts';
import { keepRows } from './keep-rows.ts';
import { takeOver } from './take-over.ts';

const ROWS_AT_ONCE = 500;

/**
 * Takes over the data of a shop that has worked on one device alone. Nothing changes until the upload is complete. If
 * it is repeated, only newer rows are written.
 */
export function uploadCalls(context: ServerContext): Hono<MemberCall> {
  const { database, now } = context;
  return new Hono<MemberCall>()
    .use('/sync/upload/*', async (c, next) => {
      // Runs before each call below, so none of them checks the role again.
      if (!c.get('member').isOwner) throw new Refusal(403, 'owner_only');
      await next();
    })
    .post('/sync/upload/start', async (c) => {
      const { tenantId } = c.get('member');
      // Has to be an object, but its content is not used.
      required(await jsonBody(c), 'expected', 'object');
      const id = newId(now());
      const abandoned = sql`SELECT id FROM ${uploads} WHERE tenant_id = ${tenantId}`;
      // The rows go first, because they are found through the uploads that the second statement
      // deletes.
      await database.batch([
        sql`DELETE FROM ${uploadedRows} WHERE upload_id IN (${abandoned})`,
        sql`DELETE FROM ${uploads} WHERE tenant_id = ${tenantId}`,
        insert(uploads, { id, tenantId, startedAt: now() }),
      ]);
      return c.json({ upload_id: id, max_rows: ROWS_AT_ONCE });
    })
    .post('/sync/upload/:id/rows', async (c) => {
      const member = c.get('member');
      const tables = required(await jsonBody(c), 'tables', 'object');
      const results: Record<string, object[]> = {};
      // One transaction for the whole request: if a later table fails, the rows of earlier ones
      // are not stored either.
      await database.transaction(async (tx) => {
        const { id, report } = await uploadOf(tx, member, c.req.param('id'));
        if (report !== null) throw new Refusal(409, 'upload_complete');
        for (const [name, rows] of Object.entries(tables)) {
          // A value that is not a list counts as empty, and elements that are not objects get no
          // outcome.
          const sent = Array.isArray(rows) ? rows.filter(isJsonObject) : [];
          results[name] = await keepRows(tx, member, { uploadId: id, name, sent });
        }
      });
      return c.json({ results });
    })
    .post('/sync/upload/:id/complete', async (c) => {
      const member = c.get('member');
      const report = await inShop(context, member.tenantId, async (shop) => {
        const upload = await uploadOf(shop.tx, member, c.req.param('id'));
        // The upload was already completed, but the answer got lost.
        if (upload.report !== null) return JSON.parse(upload.report);
        const taken = await takeOver(shop, upload.id, context.shopRules.rules);
        // Storing the report closes the upload: further rows are refused with 409, and a repeated
        // complete returns this report.
        await shop.tx.run(update(uploads, { report: JSON.stringify(taken) }, sql`id = ${upload.id}`));
        return taken;
      });
      return c.json({ report });
    });
}

async function uploadOf(tx: Transaction, { tenantId }: Member, id: string): Promise<Row<typeof uploads>> {
  // The shop is part of the condition, so another shop's upload gives the same 404 as one that
  // does not exist.
  const upload = await tx.first(
    sql`SELECT * FROM ${uploads} WHERE id = ${id} AND tenant_id = ${tenantId}`,
    uploads,
  );
  if (!upload) throw new Refusal(404, 'not_found');
  return upload;
}
