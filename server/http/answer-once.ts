import { createHash } from 'node:crypto';
import type { Context, MiddlewareHandler } from 'hono';
import { sql } from '#core/db/sql.ts';
import { insert } from '#core/db/write.ts';
import { DAY } from '#core/time/durations.ts';
import type { OpenCall, ServerContext } from '../context.ts';
import { answers } from '../store/server-tables.ts';
import { hashOf } from './hash.ts';
import { Refusal } from './refusal.ts';
import { seal, unseal } from './seal.ts';

/**
 * Does a write once, however often it comes: one that is repeated, as the answer was lost, gets the first answer. A
 * refused request leaves its key free for the corrected one.
 */
export function answerOnce({ database, now }: ServerContext): MiddlewareHandler<OpenCall> {
  const underWay = new Set<string>();
  return async (c, next) => {
    const key = c.req.header('idempotency-key');
    if (!key || c.req.method === 'GET') return next();
    const keyHash = hashOf(c.get('member')?.userId ?? '', key);
    if (underWay.has(keyHash)) {
      throw new Refusal(409, 'idempotency_in_progress', { meta: { retry_after: 1 } });
    }
    underWay.add(keyHash);
    try {
      // The key, which is not stored, keeps a PIN in the request from being guessed by its hash.
      const requestHash = hashOf(key, c.req.method, c.req.path, await contentOf(c));
      const first = await database.first(sql`SELECT * FROM ${answers} WHERE key_hash = ${keyHash}`, answers);
      if (first) {
        if (first.requestHash !== requestHash) throw new Refusal(422, 'idempotency_key_reused');
        const headers = { 'content-type': 'application/json' };
        return new Response(unseal(first.body, sealingKey(key)) || null, { status: first.status, headers });
      }
      await next();
      // A file changes nothing on the server: it is made anew.
      if (!c.res.ok || c.res.headers.has('content-disposition')) return;
      const { status } = c.res;
      const body = seal(await c.res.clone().text(), sealingKey(key));
      await database.run(insert(answers, { keyHash, requestHash, status, body, createdAt: now() }));
    } finally {
      underWay.delete(keyHash);
    }
  };
}

/** Nobody repeats a request after a day. */
export async function forgetOldAnswers({ database, now }: ServerContext): Promise<void> {
  await database.run(sql`DELETE FROM ${answers} WHERE created_at < ${now() - DAY}`);
}

/** A form draws a new boundary between its parts each time it is sent. */
async function contentOf({ req }: Context): Promise<Uint8Array> {
  const bytes = Buffer.from(await req.arrayBuffer());
  const boundary = /boundary=([^;]+)/.exec(req.header('content-type') ?? '')?.[1];
  return boundary ? Buffer.from(bytes.toString('latin1').replaceAll(boundary, ''), 'latin1') : bytes;
}

/** An answer can hold the tokens of a session, so only the key that the device made up opens it. */
function sealingKey(key: string): Buffer {
  return createHash('sha256').update(`answer ${key}`).digest();
}
