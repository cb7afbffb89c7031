/*
 * Puts the server together from groups of routes that share one context. A request first passes
 * the checks on origin and size, then goes either to the API under /api/v1 or to one of the page
 * and download groups beside it. Hono runs handlers in the order they are registered, so the order
 * of the calls below decides which checks apply to a route. Errors from both sides end in the same
 * handler.
 */
import { Hono } from 'hono';
import { deletionCall } from './accounts/own-account/deletion.ts';
import { ownAccountCalls } from './accounts/own-account/own-account.ts';
import { roleCalls } from './accounts/roles/role-calls.ts';
import { deviceCalls } from './accounts/sessions/device-calls.ts';
import { pinSwitchCall } from './accounts/sessions/pin-switch.ts';
import { membersOnly, renewalCall, signOutCall, whoAsks } from './accounts/sessions/session-calls.ts';
import { mailedLinkPages } from './accounts/sign-in/mailed-links.ts';
import { oneTimeCodeCalls } from './accounts/sign-in/one-time-codes.ts';
import { passwordResetCalls } from './accounts/sign-in/password-reset.ts';
import { registrationCall } from './accounts/sign-in/registration.ts';
import { secondFactorCall } from './accounts/sign-in/second-factor.ts';
import { signInCalls } from './accounts/sign-in/sign-in.ts';
import { invitationPages } from './accounts/team/invitations.ts';
import { teamCalls } from './accounts/team/team-calls.ts';
import { caseCalls } from './cases/case-calls.ts';
import { type ContextOptions, type OpenCall, serverContext } from './context.ts';
import { customerCalls } from './customers/customer-calls.ts';
import { backupCalls } from './exports/backup-calls.ts';
import { exportCalls, exportDownloads } from './exports/export-calls.ts';
import { reportCalls } from './exports/report-calls.ts';
import { fileDownloads } from './files/file-addresses.ts';
import { fileCalls } from './files/file-calls.ts';
import { itemSecretCalls } from './files/item-secret-calls.ts';
import { answerOnce } from './http/answer-once.ts';
import { type AppUpdate, checkAppVersion } from './http/app-version.ts';
import { notTooLarge } from './http/body-limit.ts';
import { nameRequest } from './http/name-request.ts';
import { appOrigins, noOtherSites } from './http/own-machine.ts';
import { answerError, Refusal } from './http/refusal.ts';
import { importCalls } from './imports/import-calls.ts';
import { messageCalls } from './messages/message-calls.ts';
import { moneyCalls } from './money/money-calls.ts';
import { notificationCalls } from './notifications/notification-calls.ts';
import { onboardingCalls } from './onboarding/onboarding-calls.ts';
import { partDeactivationCall } from './parts/deactivation.ts';
import { partCalls } from './parts/part-calls.ts';
import { supplierReturnCall } from './parts/supplier-return-call.ts';
import { printCalls } from './prints/print-calls.ts';
import { quotePages } from './quotes/online-answers.ts';
import { nudgeOthers, realtimeCalls } from './realtime/realtime-calls.ts';
import { supportCalls } from './support/support-calls.ts';
import { syncCalls } from './sync/sync-calls.ts';
import { knownDeviceCall } from './used-devices/known-device-call.ts';
import { sellerIdCall } from './used-devices/seller-id-call.ts';

interface Options extends ContextOptions {
  /**
   * A function rather than a value, so that the required version can change while the server runs.
   * Without it, no update is announced.
   */
  readonly appUpdate?: () => AppUpdate;
}

/** The shop's server as a Hono app: `createShopServer({ database: await openStore() }).fetch(request)`. */
export function createShopServer({ appUpdate = () => ({ kind: 'none' }), ...options }: Options): Hono {
  // Built once and handed to the groups, so that they work on the same state.
  const context = serverContext(options);
  // The routes above membersOnly, such as signing in, resetting a password and renewing a session,
  // have to work for someone without a valid session. They answer before that check is reached,
  // while the routes below it sit behind it. A new group therefore belongs below the check unless
  // strangers must be able to call it. The middleware in the first line comes before both halves,
  // with whoAsks ahead of membersOnly.
  const api = new Hono<OpenCall>()
    .use(nameRequest, checkAppVersion(appUpdate), whoAsks(context), nudgeOthers(context), answerOnce(context))
    .route('/', signInCalls(context))
    .route('/', secondFactorCall(context))
    .route('/', oneTimeCodeCalls(context))
    .route('/', registrationCall(context))
    .route('/', passwordResetCalls(context))
    .route('/', renewalCall(context))
    .use(membersOnly(context))
    .route('/', signOutCall(context))
    .route('/', pinSwitchCall(context))
    .route('/', ownAccountCalls(context))
    .route('/', deletionCall(context))
    .route('/', onboardingCalls(context))
    .route('/', deviceCalls(context))
    .route('/', teamCalls(context))
    .route('/', roleCalls(context))
    .route('/', fileCalls(context))
    .route('/', itemSecretCalls(context))
    .route('/', sellerIdCall(context))
    .route('/', knownDeviceCall(context))
    .route('/', caseCalls(context))
    .route('/', moneyCalls(context))
    .route('/', customerCalls(context))
    .route('/', messageCalls(context))
    .route('/', notificationCalls(context))
    .route('/', partDeactivationCall(context))
    .route('/', partCalls(context))
    .route('/', supplierReturnCall(context))
    .route('/', printCalls(context))
    .route('/', exportCalls(context))
    .route('/', reportCalls(context))
    .route('/', importCalls(context))
    .route('/', backupCalls(context))
    .route('/', supportCalls(context))
    .route('/', syncCalls(context))
    .route('/', realtimeCalls(context));

  // These three checks also cover the pages and downloads, which lie outside the API and so pass
  // neither whoAsks nor membersOnly. The exports are mounted before /files, because that prefix
  // matches their addresses too and would otherwise be tried first.
  const server = new Hono()
    .use(appOrigins, noOtherSites, notTooLarge)
    .route('/api/v1', api)
    .route('/mailed', mailedLinkPages(context))
    .route('/invitations', invitationPages(context))
    .route('/quotes', quotePages(context))
    .route('/files/exports', exportDownloads(context))
    .route('/files', fileDownloads(context));
  // Errors thrown in the mounted groups arrive here as well, as long as a group sets no error
  // handler of its own.
  server.onError(answerError);
  // Throws instead of returning an answer, so that an unknown address goes through answerError
  // like other refusals and does not get Hono's plain text page.
  server.notFound(() => {
    throw new Refusal(404, 'not_found');
  });
  return server;
}
