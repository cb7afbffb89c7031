/*
 * Starts the background work of the app as one service whose function runs top to bottom. The
 * first providers are read or listened to right away, while four more sit behind dynamic imports
 * and start once their modules have loaded. The crash reporter is tied to the session last, but
 * still within the same synchronous run.
 */
import { idleLockProvider } from '#core/auth/idle-lock.ts';
import { type SyncSession, syncSessionProvider } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { crashReporterProvider } from '#core/log/crash-reporter.ts';
import { type Ref, service } from '#core/providers/index.ts';
import { closedBranchWatchProvider } from '#core/shop/closed-branch.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { trayIconProvider } from './desktop/tray-icon.ts';
import { pushNoticesProvider } from './notices/push-notices.ts';
import { toastsProvider } from './notices/toasts.ts';

/** Services that run for as long as the app is open. */
export const runningServicesProvider = service('runningServices', (ref) => {
  ref.read(sessionActionsProvider);
  ref.read(idleLockProvider);
  ref.read(closedBranchWatchProvider);
  ref.read(syncEngineProvider);
  // The values are of no use here, hence the empty callback: subscribing is the point.
  for (const provider of [trayIconProvider, toastsProvider, pushNoticesProvider])
    ref.listen(provider, () => {});
  // The promises are not awaited, so the imports do not hold up the start, and the four may finish
  // in any order. None of them may rely on another having run.
  void tellOwnLanguage(ref);
  void watchSession(ref);
  void tellOfPrints(ref);
  void backUpDaily(ref);
  tellWhoseReports(ref);
});

async function tellOwnLanguage(ref: Ref): Promise<void> {
  const { ownLanguageProvider } = await import('#features/account/data/index.ts');
  ref.read(ownLanguageProvider);
}

async function watchSession(ref: Ref): Promise<void> {
  const { sessionWatchesProvider } = await import('./session-watches.ts');
  ref.read(sessionWatchesProvider);
}

/** Reports earlier prints to the server, if any are left. */
async function tellOfPrints(ref: Ref): Promise<void> {
  const { printLoggerProvider } = await import('#printing/log/print-logger.ts');
  ref.read(printLoggerProvider);
}

/** The first backup is only made some time after the start. */
async function backUpDaily(ref: Ref): Promise<void> {
  const { autoBackupSchedulerProvider } = await import('#core/backup/automatic/auto-backup.ts');
  ref.listen(autoBackupSchedulerProvider, () => {});
}

function tellWhoseReports(ref: Ref): void {
  const reporter = ref.read(crashReporterProvider);
  // Without a session the context becomes an empty object, so the details of the previous member
  // do not stay on later reports.
  const tell = (session: SyncSession | undefined) => reporter.setContext(session ?? {});
  // Tells the session that is there now, and the listener below passes on the changes.
  tell(ref.read(syncSessionProvider));
  ref.listen(syncSessionProvider, tell);
}
