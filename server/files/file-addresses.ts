import { createHmac } from 'node:crypto';
import { type Context, Hono } from 'hono';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { HOUR } from '#core/time/durations.ts';
import { sameText } from '../../host/same-text.ts';
import type { ServerContext } from '../context.ts';
import { Refusal } from '../http/refusal.ts';

const LIFETIME = HOUR;

/** A web address that opens one file for an hour without a sign-in, because an `<img>` cannot send a token. */
export function addressOf(c: Context, { key, now }: ServerContext, id: string): string {
  const until = now() + LIFETIME;
  return `${new URL(c.req.url).origin}/files/${id}?until=${until}&proof=${proofOf(key, id, until)}`;
}

/** Serves the files behind these addresses. */
export function fileDownloads(context: ServerContext): Hono {
  const { database, files } = context;
  return new Hono().get('/:id', async (c) => {
    const id = c.req.param('id');
    requireProof(c, context, id);
    const file = await database.first(sql`SELECT * FROM ${attachments} WHERE id = ${id}`, attachments);
    const bytes = file && (await files.read(nameOf(file)));
    if (!bytes) throw new Refusal(404, 'not_found');
    return c.body(bytes.slice(), 200, {
      'content-type': file.mime,
      'x-content-type-options': 'nosniff',
      // A document from a customer must never run scripts as a page of this server.
      'content-security-policy': 'sandbox',
    });
  });
}

/** Refuses an address that `addressOf` did not make for this id, or longer ago. */
export function requireProof(c: Context, { key, now }: ServerContext, id: string): void {
  const until = Number(c.req.query('until'));
  const isValid = sameText(c.req.query('proof') ?? '', proofOf(key, id, until));
  if (!isValid || until < now()) throw new Refusal(403, 'forbidden');
}

export function nameOf({ tenantId, id }: Pick<Row<typeof attachments>, 'tenantId' | 'id'>): string {
  return `${tenantId}/${id}`;
}

function proofOf(key: Uint8Array, id: string, until: number): string {
  return createHmac('sha256', key).update(`file ${id} ${until}`).digest('base64url');
}
