import { Hono } from 'hono';
import { oneTimeCodeCalls } from './accounts/one-time-codes.ts';
import { ownAccountCalls } from './accounts/own-account.ts';
import { membersOnly, renewalCall, signOutCall, whoAsks } from './accounts/session-calls.ts';
import { signInCalls } from './accounts/sign-in.ts';
import { type ContextOptions, type OpenCall, serverContext } from './context.ts';
import { answerOnce } from './http/answer-once.ts';
import { type AppUpdate, checkAppVersion } from './http/app-version.ts';
import { appOrigins, noOtherSites } from './http/own-machine.ts';
import { answerError, Refusal } from './http/refusal.ts';
import { syncCalls } from './sync/sync-calls.ts';

interface Options extends ContextOptions {
  readonly appUpdate?: () => AppUpdate;
}

/** The shop's server as a Hono app: `createShopServer({ database: await openStore() }).fetch(request)`. */
export function createShopServer({ appUpdate = () => ({ kind: 'none' }), ...options }: Options): Hono {
  const context = serverContext(options);
  const api = new Hono<OpenCall>()
    .use(checkAppVersion(appUpdate), whoAsks(context), answerOnce(context))
    .route('/', signInCalls(context))
    .route('/', oneTimeCodeCalls(context))
    .route('/', renewalCall(context))
    .use(membersOnly)
    .route('/', signOutCall(context))
    .route('/', ownAccountCalls(context))
    .route('/', syncCalls(context));

  const server = new Hono().use(appOrigins, noOtherSites).route('/api/v1', api);
  server.onError(answerError);
  server.notFound(() => {
    throw new Refusal(404, 'not_found');
  });
  return server;
}
