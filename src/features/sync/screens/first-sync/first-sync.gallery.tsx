/*
 * Shows the first sync screen in three fixed situations for the gallery. Each Example builds a
 * view with the same firstSyncView function that the app's data code exports, then replaces the
 * providers that the screen reads, so that the samples follow its rules without a real copy
 * running.
 */
import { currentSessionProvider } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { canRestoreLocalBackupProvider } from '#core/backup/local-backup.ts';
import { override } from '#core/providers/index.ts';
import { syncEngineStatusProvider } from '#core/sync/sync-status.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { SampleApp } from '#core/ui/gallery/sample-app.tsx';
import { Screen } from '#core/ui/gallery/screen.tsx';
import { firstSyncView, firstSyncViewProvider } from '../../data/first-sync-view.ts';
import { FirstSyncScreen } from './first-sync-screen.tsx';

/**
 * Totals for each kind of record, against which the received counts below are measured.
 */
const rowCounts = { customers: 4120, cases: 5300, parts: 860 };
/**
 * A download at 3.2 of 10 MB. It began at time 0, and the sample clock stands at 60,000 ms, one
 * minute later.
 */
const downloading = {
  phase: 'downloading',
  bytes: 3_355_443,
  total: 10_485_760,
  rowCounts,
  downloadStartedAt: 0,
} as const;

function Example({
  name,
  situation,
  phase,
}: {
  name: string;
  /**
   * Fields that replace the defaults given to firstSyncView. The type does not check their names,
   * so they must match its input exactly.
   */
  situation: object;
  phase: 'running' | 'offline';
}) {
  const nothing = { customers: 0, cases: 0, parts: 0 };
  // The situation is spread last, so that its fields win over the defaults above it.
  const view = firstSyncView({
    complete: false,
    hasPulled: false,
    progress: undefined,
    received: nothing,
    now: 60_000,
    ...situation,
  });
  // RestoreOffer needs both an owner and a possible restore, so the last two overrides together
  // make its button appear.
  const overrides = [
    override(firstSyncViewProvider, () => view),
    override(syncEngineStatusProvider, () => ({ phase })),
    override(currentSessionProvider, () => someSession({ isOwner: true })),
    override(canRestoreLocalBackupProvider, () => Promise.resolve(true)),
  ];
  return (
    <Sample name={name} wide>
      <Screen height={680}>
        <SampleApp overrides={overrides}>
          <FirstSyncScreen />
        </SampleApp>
      </Screen>
    </Sample>
  );
}

export function FirstSyncGallery() {
  // Customers and cases match their totals, while parts stand at 120 of 860. This shows a screen
  // where some steps are complete and one is not.
  const received = { customers: 4120, cases: 5300, parts: 120 };
  return (
    <>
      <Example name="downloading" situation={{ progress: downloading }} phase="running" />
      <Example
        name="enough is here"
        situation={{ progress: { ...downloading, phase: 'importing' }, received }}
        phase="running"
      />
      <Example
        name="offline, without a copy"
        situation={{ received: { ...received, cases: 40 } }}
        phase="offline"
      />
    </>
  );
}
