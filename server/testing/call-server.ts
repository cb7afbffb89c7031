/*
 * Runs the server's routes inside the test process, without a network, and hands back parsed
 * answers or throws the error made from a failed one. A request first gets its member, then passes
 * `answerOnce`, then reaches the routes, all of which share one context.
 */
import { Hono } from 'hono';
import { errorOfAnswer } from '#core/api/api-error.ts';
import type { ApiRequest } from '#core/api/api-request.ts';
import { answerTo } from '#core/api/own-answer.ts';
import type { Member } from '../accounts/member.ts';
import { type MemberCall, serverContext } from '../context.ts';
import { customerCalls } from '../customers/customer-calls.ts';
import { answerOnce } from '../http/answer-once.ts';
import { answerError } from '../http/refusal.ts';
import { importCalls } from '../imports/import-calls.ts';
import { moneyCalls } from '../money/money-calls.ts';
import { partCalls } from '../parts/part-calls.ts';
import { supplierReturnCall } from '../parts/supplier-return-call.ts';
import { issueCalls } from '../sync/issues.ts';
import type { SimulatedServer } from './simulated-device.ts';

/** Calls the server as the app does, for a signed-in member. */
export function callServer({ database, shopRules, now }: SimulatedServer, member: () => Member) {
  const context = serverContext({ database, shopRules, now });
  const app = new Hono<MemberCall>()
    .use(async (c, next) => {
      // Asked anew for each request, so a test can change who is signed in between two calls.
      c.set('member', member());
      await next();
    })
    .use(answerOnce(context))
    .route('/api/v1', moneyCalls(context))
    .route('/api/v1', customerCalls(context))
    .route('/api/v1', partCalls(context))
    .route('/api/v1', supplierReturnCall(context))
    .route('/api/v1', importCalls(context))
    .route('/api/v1', issueCalls(context));
  app.onError(answerError);
  return async <Answer>(request: ApiRequest<Answer>): Promise<Answer> => {
    const { id, method = 'GET', path, query, headers, body } = request;
    const asked = `${path}?${new URLSearchParams(query as Record<string, string>)}`;
    // The key is sent only if the request has an id. Form data goes through untouched, so that its
    // multipart boundary is set for it, and a missing body stays undefined.
    const answer = await app.request(asked, {
      method,
      headers: { ...headers, ...(id !== undefined && { 'idempotency-key': id }) },
      body: body instanceof FormData ? body : JSON.stringify(body),
    });
    // Waits for background work, so that results do not depend on the speed of the machine.
    await context.background.done();
    // A body can be read only once, and both outcomes below need it.
    const text = await answer.text();
    if (!answer.ok) throw errorOfAnswer(answer.status, answer.headers, text);
    return answerTo(request, JSON.parse(text));
  };
}
