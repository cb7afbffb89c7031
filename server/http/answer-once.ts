import { createCipheriv, createDecipheriv, createHash, randomBytes } from 'node:crypto';
import type { MiddlewareHandler } from 'hono';
import { sql } from '#core/db/sql.ts';
import { insert } from '#core/db/write.ts';
import type { OpenCall, ServerContext } from '../context.ts';
import { answers } from '../store/server-tables.ts';
import { hashOf } from './hash.ts';
import { Refusal } from './refusal.ts';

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
      const request = new Uint8Array(await c.req.arrayBuffer());
      const requestHash = hashOf(c.req.method, c.req.path, request);
      const first = await database.first(sql`SELECT * FROM ${answers} WHERE key_hash = ${keyHash}`, answers);
      if (first) {
        if (first.requestHash !== requestHash) throw new Refusal(422, 'idempotency_key_reused');
        const headers = { 'content-type': 'application/json' };
        return new Response(unseal(first.body, key) || null, { status: first.status, headers });
      }
      await next();
      if (!c.res.ok) return;
      const { status } = c.res;
      const body = seal(await c.res.clone().text(), key);
      await database.run(insert(answers, { keyHash, requestHash, status, body, createdAt: now() }));
    } finally {
      underWay.delete(keyHash);
    }
  };
}

/** Nobody repeats a request after a day. */
export async function forgetOldAnswers({ database, now }: ServerContext): Promise<void> {
  await database.run(sql`DELETE FROM ${answers} WHERE created_at < ${now() - 24 * 3_600_000}`);
}

// An answer can hold the tokens of a session, so only the key that the device made up opens it.

function seal(text: string, key: string): string {
  const nonce = randomBytes(12);
  const cipher = createCipheriv('aes-256-gcm', sealingKey(key), nonce);
  const sealed = [nonce, cipher.update(text), cipher.final(), cipher.getAuthTag()];
  return Buffer.concat(sealed).toString('base64');
}

function unseal(sealed: string, key: string): string {
  const bytes = Buffer.from(sealed, 'base64');
  const cipher = createDecipheriv('aes-256-gcm', sealingKey(key), bytes.subarray(0, 12));
  cipher.setAuthTag(bytes.subarray(-16));
  return Buffer.concat([cipher.update(bytes.subarray(12, -16)), cipher.final()]).toString();
}

function sealingKey(key: string): Buffer {
  return createHash('sha256').update(`answer ${key}`).digest();
}
