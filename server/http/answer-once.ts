import { createHash } from 'node:crypto';
import type { Context, MiddlewareHandler } from 'hono';
import { sql } from '#core/db/sql.ts';
import { upsert } from '#core/db/write.ts';
import { DAY } from '#core/time/durations.ts';
import type { OpenCall, ServerContext } from '../context.ts';
import { answers } from '../store/server-tables.ts';
import { hashOf } from './hash.ts';
import { Refusal } from './refusal.ts';
import { seal, unseal } from './seal.ts';

/** Calls that check a password, a PIN or a code. */
const proofPaths = /\/(auth|me)\//;

/**
 * Carries out a write only once, even if the request is repeated because its answer got lost: then the first answer is
 * sent again. A refused request does not count, so that it can be corrected and sent again. The exception is a wrong
 * password, PIN or code: repeated unchanged, it is still the same attempt. Otherwise a bad connection could use up all
 * attempts.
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
      // Hashed together with the key, which is not stored, so that nobody can guess a PIN from the hash.
      const requestHash = hashOf(key, c.req.method, c.req.path, await contentOf(c));
      const first = await database.first(sql`SELECT * FROM ${answers} WHERE key_hash = ${keyHash}`, answers);
      const isSame = first?.requestHash === requestHash;
      if (first && first.status < 400 && !isSame) throw new Refusal(422, 'idempotency_key_reused');
      if (first && isSame) {
        const headers = { 'content-type': 'application/json' };
        return new Response(unseal(first.body, sealingKey(key)) || null, { status: first.status, headers });
      }
      await next();
      // Requests for files change nothing, so the file is simply made again.
      const isFinal = c.res.ok || (c.res.status === 422 && proofPaths.test(c.req.path));
      if (!isFinal || c.res.headers.has('content-disposition')) return;
      const { status } = c.res;
      const body = seal(await c.res.clone().text(), sealingKey(key));
      await database.run(upsert(answers, { keyHash, requestHash, status, body, createdAt: now() }));
    } finally {
      underWay.delete(keyHash);
    }
  };
}

/** Answers are kept for a day. Nobody repeats a request after that. */
export async function forgetOldAnswers({ database, now }: ServerContext): Promise<void> {
  await database.run(sql`DELETE FROM ${answers} WHERE created_at < ${now() - DAY}`);
}

/**
 * The content of a request without what changes each time it is sent: forms have a random boundary between their parts.
 */
async function contentOf({ req }: Context): Promise<Uint8Array> {
  const bytes = Buffer.from(await req.arrayBuffer());
  const boundary = /boundary=([^;]+)/.exec(req.header('content-type') ?? '')?.[1];
  return boundary ? Buffer.from(bytes.toString('latin1').replaceAll(boundary, ''), 'latin1') : bytes;
}

/** Answers can contain the tokens of a session, so they are encrypted with the key that the device made up. */
function sealingKey(key: string): Buffer {
  return createHash('sha256').update(`answer ${key}`).digest();
}
