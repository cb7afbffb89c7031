/*
 * Wraps the sync details in a dialog, and gives the panel the dialog's close function so that
 * leaving for another page closes it first.
 */
import { useText } from '#core/l10n/language.ts';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { SyncStatusPanel } from './sync-status-panel.tsx';
import { syncStatus } from './texts.ts';

export function SyncStatusDialog() {
  const t = useText();
  return (
    <ModalScaffold title={t(syncStatus)}>
      <SyncStatusPanel onLeave={useClose()} />
    </ModalScaffold>
  );
}
