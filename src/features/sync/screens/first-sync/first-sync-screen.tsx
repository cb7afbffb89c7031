/*
 * Follows the first copy of the shop's data onto a device and offers ways on when it stalls.
 * FirstSyncScreen watches one view and hands its parts to the progress card and the step rows,
 * while Trouble watches the engine status and the session itself. useSilence gives Trouble a
 * further signal, drawn from the answers heard and the snapshot progress. RestoreOffer takes no
 * props and decides for itself whether to appear.
 */
import { mdiCheckCircle, mdiImageMultipleOutline } from '@mdi/js';
import { useEffect, useState } from 'react';
import { answersHeardProvider } from '#core/api/hear-answer.ts';
import { currentSessionProvider, isOffline } from '#core/auth/session.ts';
import { signOutOfDevice } from '#core/auth/sign-out.ts';
import { signOutLabel } from '#core/auth/texts.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { firstSyncBackgroundedProvider } from '#core/sync/first-sync.ts';
import { snapshotProgressProvider } from '#core/sync/snapshot/snapshot-progress.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { syncEngineStatusProvider } from '#core/sync/sync-status.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { ProgressRing } from '#core/ui/feedback/progress-ring.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { useDocumentTitle } from '#core/ui/page/use-document-title.ts';
import { type FirstSyncView, firstSyncViewProvider } from '../../data/first-sync-view.ts';
import { CopyProgress } from './copy-progress.tsx';
import styles from './first-sync-screen.module.css';
import { RestoreOffer } from './restore-offer.tsx';
import * as texts from './texts.ts';

/**
 * How long the server may stay quiet, in milliseconds, before Trouble speaks up: ten seconds.
 */
const LONGEST_SILENCE_MS = 10_000;

/** Shown on a new device until it has enough data to work with. */
export function FirstSyncScreen() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  useDocumentTitle(t(texts.firstSync));
  // The button to go on gets its onPress only once finished is true, so before that pressing it
  // cannot leave the page.
  const { steps, progress, finished, minutesLeft } = useWatch(firstSyncViewProvider);
  const goOn = () => {
    // Set before navigating, so that the flag is already true when the start page opens.
    container.set(firstSyncBackgroundedProvider, true);
    navigator.go('/');
  };
  return (
    <main className={styles.page}>
      <div className={styles.column}>
        <h1 className={styles.title}>{t(texts.firstSync)}</h1>
        <p>{t(texts.introduction)}</p>
        <CopyProgress progress={progress} minutesLeft={minutesLeft} />
        <ul className={styles.steps}>
          {steps.map((step) => (
            <Step key={step.name} step={step} />
          ))}
          <li className={styles.step}>
            <Icon path={mdiImageMultipleOutline} size={24} />
            <div>
              <p className={styles.name}>{t(texts.photos)}</p>
              <p>{t(texts.photosLater)}</p>
            </div>
          </li>
        </ul>
        <Trouble />
        <IntentButton
          label={t(texts.goOnInBackground)}
          variant="subtle"
          {...(finished && { onPress: goOn })}
          testId="first-sync-continue"
        />
        <RestoreOffer />
      </div>
    </main>
  );
}

/**
 * One kind of record with its count. A step that is done shows a check mark and drops the figures.
 */
function Step({ step: { name, received, total, done } }: { step: FirstSyncView['steps'][number] }) {
  const t = useText();
  const { quantity } = useFormats();
  // The 0 for an unknown total is never shown, because the sentence chosen in that case has no
  // place for a total.
  const figures = { count: quantity(received), total: quantity(total ?? 0) };
  // With 120 received of 860 this gives "120 of 860" and a ring at about 0.14. With no total it
  // gives "Received: 120" and a ring without a value, as does a total of 0, which cannot be
  // divided by.
  const sofar = t(total === undefined ? texts.received : texts.receivedOf, figures);
  return (
    <li className={styles.step}>
      <span className={styles.mark}>
        {done ? (
          <Icon path={mdiCheckCircle} size={24} />
        ) : (
          <ProgressRing value={total ? received / total : undefined} />
        )}
      </span>
      <div>
        <p className={styles.name}>{t(texts.steps[name])}</p>
        <p>{done ? t(texts.complete) : sofar}</p>
      </div>
    </li>
  );
}

/** Whether nothing has arrived from the server for a while. Notices that long before the request times out. */
function useSilence(): boolean {
  // Neither value is used for its content here. A change in it restarts the wait.
  const heard = useWatch(answersHeardProvider);
  const progress = useWatch(snapshotProgressProvider);
  const [isSilent, setSilent] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them is a sign of life
  useEffect(() => {
    // Takes back an earlier alarm as soon as something arrives, then starts a fresh ten seconds.
    // The cleanup stops the old timer, which would otherwise report silence in spite of the new
    // sign of life.
    setSilent(false);
    const timer = setTimeout(() => setSilent(true), LONGEST_SILENCE_MS);
    return () => clearTimeout(timer);
  }, [heard, progress]);
  // While the copy is being saved on the device, a quiet server is no sign of trouble.
  return isSilent && progress?.phase !== 'importing';
}

/** Explains why the copy does not continue, with buttons to try again or to sign out. */
function Trouble() {
  const t = useText();
  const container = useContainer();
  const signOut = useAction(() => signOutOfDevice(container));
  // Without a recorded failure the current phase stands in, so a phase of 'offline' or 'error'
  // counts as a failure too.
  const { phase, lastFailure = phase } = useWatch(syncEngineStatusProvider);
  // A member who was signed in offline has to sign in at the server first.
  const isAlone = isOffline(useWatch(currentSessionProvider));
  // Has to run before the early return below, since hooks must be called in the same order on
  // every render.
  const isSilent = useSilence();
  // One of four signs is enough. A phase of 'running' with no failure shows nothing at first, but
  // after ten silent seconds it brings up the message about the lost connection, as only 'error'
  // selects the other one.
  if (lastFailure !== 'offline' && lastFailure !== 'error' && !isAlone && !isSilent) return null;
  return (
    <div className={styles.trouble} role="alert">
      <p>{t(lastFailure === 'error' ? texts.syncFailed : texts.connectionLost)}</p>
      <div className={styles.ways}>
        {!isAlone && (
          <IntentButton
            label={t(texts.retryNow)}
            intent="neutral"
            variant="transparent"
            onPress={() => container.read(syncEngineProvider).requestSync()}
          />
        )}
        <IntentButton
          label={t(signOutLabel)}
          intent="neutral"
          variant="transparent"
          loading={signOut.busy}
          onPress={signOut.run}
        />
      </div>
    </div>
  );
}
