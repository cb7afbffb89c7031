/*
 * Offers the button that erases the local data, and leads through the steps behind it. One action
 * sends what it can, counts what is left, asks in ResetDialog, and only then resets. Where a reset
 * is not available, a short explanation replaces the button.
 */
import { mdiDeleteForeverOutline } from '@mdi/js';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { localDataResetAvailableProvider, localDataResetProvider } from '#core/sync/local-data-reset.ts';
import { countUnsyncedWork, totalOf } from '#core/sync/local-shop-data.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { ResetDialog } from './reset-dialog.tsx';
import * as texts from './texts.ts';

/** Deletes this device's copy of the shop and loads a new one, to repair wrong data. */
export function ResetLocalData() {
  const t = useText();
  const container = useContainer();
  // Three cases matter here. False shows the explanation, true gives a working button, and
  // undefined, while the answer is not known yet, shows the button without a handler.
  const isAvailable = useWatch(localDataResetAvailableProvider).data;
  // An error in any step, even before the dialog, skips the remaining ones, so nothing is erased
  // unless preparing, counting and confirming all succeeded.
  const ask = useAction(
    async () => {
      const { prepare, reset } = container.read(localDataResetProvider);
      // Sends as much as possible first, so that the dialog shows what would really be lost.
      await prepare();
      // Counting has to follow prepare, as work sent a moment ago must not be reported as lost.
      // The total is fixed when the dialog opens.
      const work = await countUnsyncedWork(container.read(appDatabaseProvider));
      const dialog = <ResetDialog lost={totalOf(work)} />;
      // Any answer but true stops here, without a reset or a snack. What prepare has sent by then
      // stays sent.
      if (!(await showModal<boolean>(container, dialog, { size: 's' }))) return;
      await reset();
      showSnack(container, t(texts.erased));
    },
    undefined,
    { failed: texts.resetFailed },
  );
  if (isAvailable === false)
    return <p data-testid="settings-reset-unavailable">{t(texts.notYetAvailable)}</p>;
  return (
    <IntentButton
      label={t(texts.resetLocalData)}
      icon={mdiDeleteForeverOutline}
      intent="danger"
      variant="outline"
      loading={ask.busy}
      {...(isAvailable && { onPress: ask.run })}
      testId="settings-reset"
    />
  );
}
