/*
 * Sends requests with a repeated `idempotency-key` through `answerOnce`, in small apps with a new
 * store each. The handlers count their runs and put the count in the answer. An old number
 * therefore shows that a kept answer came back, and a higher one that the handler ran again.
 */
import { Hono } from 'hono';
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { type OpenCall, serverContext } from '../context.ts';
import { openStore } from '../store/open-store.ts';
import { answers } from '../store/server-tables.ts';
import { answerOnce } from './answer-once.ts';
import { answerError, Refusal } from './refusal.ts';

it('does a repeated write once, and keeps its answer to itself', async () => {
  const context = serverContext({ database: await openStore() });
  let payments = 0;
  let finish = () => {};
  const slow = new Promise<void>((resolve) => {
    finish = resolve;
  });
  const app = new Hono<OpenCall>().use(answerOnce(context)).post('/payments', async (c) => {
    await slow;
    const { amount } = await c.req.json<{ amount: number }>();
    if (amount < 0) throw new Refusal(422, 'amount_invalid');
    return c.json({ receipt: `secret ${++payments}` });
  });
  app.onError(answerError);
  const pay = async (amount: number, key = 'one') => {
    const request = { method: 'POST', headers: { 'idempotency-key': key }, body: JSON.stringify({ amount }) };
    const answer = (await (await app.request('/payments', request)).json()) as Record<string, unknown>;
    return answer.receipt ?? answer.code;
  };

  // Not awaited, because the handler hangs on `slow` until `finish` is called. The key is thus
  // still under way when the second call arrives.
  const first = pay(5);
  expect(await pay(5)).toBe('idempotency_in_progress');
  finish();
  // The calls run in turn. The second 5 gets the kept answer, while 6 under the same key has
  // another hash and is refused.
  expect([await first, await pay(5), await pay(6)]).toEqual([
    'secret 1',
    'secret 1',
    'idempotency_key_reused',
  ]);
  // A refused request can be corrected and sent again with the same key.
  expect([await pay(-5, 'two'), await pay(5, 'two')]).toEqual(['amount_invalid', 'secret 2']);

  const stored = await context.database.all(sql`SELECT * FROM ${answers}`, answers);
  // One row for each key. The refused -5 left none, as a 422 is kept only for paths with `/auth/`
  // or `/me/`.
  expect(stored).toHaveLength(2);
  expect(JSON.stringify(stored)).not.toContain('secret');
});

it('counts a wrong password once, however often it comes', async () => {
  let attempts = 0;
  const app = new Hono<OpenCall>()
    .use(answerOnce(serverContext({ database: await openStore() })))
    .post('/auth/login', () => {
      throw new Refusal(422, 'invalid_credentials', { detail: `wrong ${++attempts}` });
    });
  // Hono makes the thrown refusal into an answer before `next()` returns, so the middleware sees a
  // 422 that it can keep.
  app.onError(answerError);
  const signIn = async (password: string) => {
    const request = { method: 'POST', headers: { 'idempotency-key': 'one' }, body: password };
    return ((await (await app.request('/auth/login', request)).json()) as { detail: string }).detail;
  };
  // The repeated `a` gets its kept refusal. `b` has another hash, and since the kept answer is no
  // success, the handler runs again and the new answer replaces the old.
  expect([await signIn('a'), await signIn('a'), await signIn('b'), await signIn('b')]).toEqual([
    'wrong 1',
    'wrong 1',
    'wrong 2',
    'wrong 2',
  ]);
});

it('knows a form again, whose parts are divided anew each time', async () => {
  let photos = 0;
  const app = new Hono<OpenCall>()
    .use(answerOnce(serverContext({ database: await openStore() })))
    .post('/photos', async (c) => c.json([++photos, (await c.req.formData()).get('name')]));
  const send = async (name: string) => {
    // A new form gets a new random boundary when sent, so the raw bytes differ though the name is
    // the same.
    const body = new FormData();
    body.append('name', name);
    const request = { method: 'POST', headers: { 'idempotency-key': 'one' }, body };
    return (await app.request('/photos', request)).json();
  };
  expect([await send('a'), await send('a')]).toEqual([
    [1, 'a'],
    [1, 'a'],
  ]);
});
