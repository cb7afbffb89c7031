/*
 * Gathers refused actions, refused files and unsaved records into one list of cards. Issues
 * watches the three sources separately but treats them as one load: an error in any of them
 * replaces the list, and the skeleton stays until all have data. The cards do the settling
 * themselves, and this screen only shows what the providers report.
 */
import { mdiCloudCheckOutline, mdiCloudOffOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncStatusProvider } from '#core/sync/sync-status.ts';
import { Settling } from '#core/ui/actions/settling.tsx';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { refusedActionsProvider } from '../../data/refused-actions.ts';
import { refusedFilesProvider } from '../../data/refused-files.ts';
import { unsavedRecordsProvider } from '../../data/unsaved-records.ts';
import { RefusedActionCard } from './refused-action-card.tsx';
import { RefusedFileCard } from './refused-file-card.tsx';
import * as texts from './texts.ts';
import { UnsavedRecordCard } from './unsaved-record-card.tsx';

/** Everything that could not be sent or received, for the user to settle. */
export function SyncIssuesScreen() {
  const t = useText();
  return (
    <Page title={t(texts.syncIssues)}>
      <Issues />
    </Page>
  );
}

function Issues() {
  const t = useText();
  const container = useContainer();
  const refused = useWatch(refusedActionsProvider);
  const files = useWatch(refusedFilesProvider);
  const unsaved = useWatch(unsavedRecordsProvider);
  const { state } = useWatch(syncStatusProvider);
  // Refreshes all three, whichever of them failed.
  const reload = () => {
    container.refresh(refusedActionsProvider);
    container.refresh(refusedFilesProvider);
    container.refresh(unsavedRecordsProvider);
  };
  // Checked before the data, so that a partial list is never taken for the complete one.
  if (refused.status === 'error' || files.status === 'error' || unsaved.status === 'error') {
    const title = t(texts.couldNotLoad);
    return (
      <LoadErrorView
        icon={mdiCloudOffOutline}
        title={title}
        onRetry={reload}
        testId="sync-issues-load-error"
      />
    );
  }
  // An empty list is still truthy, so only data that has not arrived keeps the skeleton.
  if (!refused.data || !files.data || !unsaved.data) return <Skeleton variant="list" count={6} padding={0} />;
  // Empty only if all three are: 0 actions, 1 file and 0 records still show the list.
  if (refused.data.length + files.data.length + unsaved.data.length === 0) {
    // No issues does not mean that everything has been sent, so the stronger message needs the
    // state 'synced'.
    return (
      <StateView
        icon={mdiCloudCheckOutline}
        title={t(state === 'synced' ? texts.allSynced : texts.noIssues)}
        testId="sync-issues-empty"
      />
    );
  }
  // The joined ids change whenever an action or a file is added, removed or moved in the list.
  return (
    <Settling
      meaning={[...refused.data.map(({ main }) => main.opId), ...files.data.map(({ id }) => id)].join()}
    >
      {refused.data.map((action) => (
        <RefusedActionCard key={action.main.opId} action={action} />
      ))}
      {files.data.map((file) => (
        <RefusedFileCard key={file.id} file={file} />
      ))}
      {unsaved.data.map((record) => (
        <UnsavedRecordCard key={record.entity + record.entityId} record={record} />
      ))}
    </Settling>
  );
}
