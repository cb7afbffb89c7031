/*
 * Shows the state of the sync in words, with the last error, the time of the last sync and the
 * number of waiting changes. It combines two providers: one gives the overall state and counts,
 * the other tells what the engine is doing right now. Its buttons request a sync or lead to the
 * list of issues.
 */
import { mdiSync } from '@mdi/js';
import { useState } from 'react';
import { currentSessionProvider, isOffline } from '#core/auth/session.ts';
import { pendingChanges } from '#core/l10n/counts/changes.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useErrorText } from '#core/l10n/use-error-text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { syncEngineStatusProvider, syncStatusProvider } from '#core/sync/sync-status.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { syncIssuesPath } from '../../paths.ts';
import styles from './sync-status-panel.module.css';
import * as texts from './texts.ts';

/**
 * There is no entry for pending, because that headline carries a count and is built in the
 * component. The pending case must therefore be handled before this lookup.
 */
const headlines = { error: texts.syncError, offline: texts.offline, synced: texts.synced };

/** The details of the sync, with buttons to start it and to settle problems. */
export function SyncStatusPanel({ onLeave }: { onLeave?: () => void }) {
  const t = useText();
  const format = useFormats();
  const errorText = useErrorText();
  const container = useContainer();
  const navigator = useNavigator();
  const { state, pendingCount, issueCount, lastSyncedAt } = useWatch(syncStatusProvider);
  const { phase, lastError } = useWatch(syncEngineStatusProvider);
  // Turns true on the first press and stays so while the panel is mounted. The headline then
  // becomes a live region, and screen readers announce its changes.
  const [isAsked, setAsked] = useState(false);
  const isRunning = phase === 'running';
  const isAlone = isOffline(useWatch(currentSessionProvider));
  // Appears once at most: as the headline in the pending state, or as an extra line in the others.
  // With 4 changes waiting in the error state, the headline names the error and the line below
  // gives the 4.
  const pending = t(pendingChanges, { count: pendingCount });
  // False means that no sync has finished yet, and selects the other note below.
  const time = lastSyncedAt !== undefined && isolate(format.dateTime(lastSyncedAt));
  // The flag is set before the request, so that the progress of this very sync is announced. The
  // promise is not awaited; what happens next shows through the watched status.
  const sync = () => {
    setAsked(true);
    void container.read(syncEngineProvider).requestSync();
  };
  // The surrounding dialog, if there is one, is closed before the new page is pushed, so it does
  // not stay open on top of it.
  const openIssues = () => {
    onLeave?.();
    void navigator.push(syncIssuesPath);
  };
  // A running sync takes precedence in the headline over every other state. The sync button has no
  // handler while one is running or while the session is offline.
  return (
    <Stack gap={1}>
      {/* Nobody wants to hear of each sync that the app starts by itself. */}
      <p className={styles.headline} role={isAsked ? 'status' : undefined}>
        {isRunning ? t(texts.syncing) : state === 'pending' ? pending : t(headlines[state])}
      </p>
      {state === 'error' && lastError !== undefined && <p>{errorText(lastError)}</p>}
      <Note size="m">{time ? t(texts.lastSync, { time }) : t(texts.neverSynced)}</Note>
      {pendingCount > 0 && state !== 'pending' && <p>{pending}</p>}
      <div className={styles.actions}>
        <IntentButton
          label={t(texts.syncNow)}
          icon={mdiSync}
          {...(!isRunning && !isAlone && { onPress: sync })}
        />
        {issueCount > 0 && (
          <IntentButton label={t(texts.viewIssues)} variant="transparent" onPress={openIssues} />
        )}
      </div>
    </Stack>
  );
}
