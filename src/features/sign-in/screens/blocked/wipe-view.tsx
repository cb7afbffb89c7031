/*
 * Shows which unsynced work would be lost with this device's data and lets the user export it,
 * erase the device or, if the data is another shop's, sign out instead. A live count of changes,
 * uploads and codes drives the warnings, the export button and the question before erasing. A
 * finished export reduces what counts as lost. While an export or the erasing is busy, a spinner
 * takes the place of the buttons.
 */
import { mdiDeleteForeverOutline, mdiLockOutline } from '@mdi/js';
import { eraseDevice } from '#core/auth/erase-device.ts';
import { concernsOtherShop, type LocalWipeReason } from '#core/auth/local-wipe.ts';
import { currentSessionProvider } from '#core/auth/session.ts';
import { signOutOfDevice } from '#core/auth/sign-out.ts';
import { signOutLabel } from '#core/auth/texts.ts';
import { canExportForSupportProvider } from '#core/backup/support/support-archive.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import {
  unsentCodesLost,
  unsentPhotosLost,
  unsyncedChangesLostOrNothing,
} from '#core/l10n/counts/changes.ts';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { live } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { countUnsyncedWork, totalOf } from '#core/sync/local-shop-data.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Spinner } from '#core/ui/actions/spinner.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import { signedOutByShop, whySignedOutProvider } from '../../data/why-signed-out.ts';
import { BlockedPage } from './blocked-page.tsx';
import * as texts from './texts.ts';
import { useSupportExport } from './use-support-export.ts';
import styles from './wipe-view.module.css';

/**
 * Live, so the numbers on the page follow the database while it is open. Missing data means that
 * the count is not known yet, which the view must not take for zero.
 */
export const unsyncedWorkProvider = live('unsyncedWork', (ref) =>
  ref.watch(appDatabaseProvider).watch(countUnsyncedWork),
);

/** Shows what will be lost when this device is erased, and asks for confirmation. */
export function WipeView({ reason }: { reason: LocalWipeReason }) {
  const t = useText();
  const container = useContainer();
  // The shop that the user wants to open. Only the messages about another shop show it.
  const shop = useWatch(currentSessionProvider)?.tenant.name ?? '';
  const work = useWatch(unsyncedWorkProvider).data;
  const signOut = useAction(() => signOutOfDevice(container));
  const erase = useAction(() => eraseDevice(container), undefined, { failed: texts.eraseFailed });
  const support = useSupportExport();
  const canExport = useWatch(canExportForSupportProvider).data;
  const why = useWatch(whySignedOutProvider) ?? signedOutByShop;
  const isOtherShop = concernsOtherShop(reason);
  // Displayed only if isOtherShop is true, so for the remaining reasons it does not matter that
  // otherShopMessage is chosen here.
  const message = reason === 'deleted_shop' ? texts.deletedShopMessage : texts.otherShopMessage;

  // Erases at once if nothing would be lost, and otherwise only after a confirmation. After an
  // export, 3 changes and 0 codes are erased without a question, while 3 changes and 1 code still
  // lead to one. Before an export the total of the work decides.
  async function ask(): Promise<void> {
    // Erasing must not begin while the export is still collecting the same data.
    if (support.isRunning()) return;
    // The exported file does not contain unlock codes.
    const isLossless = work && (support.isDone ? work.codes : totalOf(work)) === 0;
    const question = {
      title: t(texts.eraseWithoutExport),
      message: t(texts.lostForGood),
      confirmLabel: t(texts.erase),
    };
    // The dialog opens only if the first condition is false. Whoever declines keeps the data.
    if (isLossless || (await confirmDanger(container, question))) await erase.run();
  }

  // The line about changes appears as soon as the count is known, even at 0, while those about
  // photos and codes need at least 1. Codes alone do not bring up the export button, as the file
  // would not contain them. The erase button has no handler until the count is known, so nobody
  // can erase before seeing what is at stake.
  return (
    <BlockedPage title={t(isOtherShop ? texts.otherShopTitle : why)} testId="auth.blocked.wipe">
      <p>{isOtherShop ? t(message, { shop: inOwnDirection(shop) }) : t(texts.revokedMessage)}</p>
      {work && (
        <p className={work.changes > 0 ? styles.loss : undefined} data-testid="auth.wipe.pending">
          {t(unsyncedChangesLostOrNothing, { count: work.changes })}
        </p>
      )}
      {work && work.uploads > 0 && (
        <p className={styles.loss} data-testid="auth.wipe.photos">
          {t(unsentPhotosLost, { count: work.uploads })}
        </p>
      )}
      {work && work.codes > 0 && (
        <p className={styles.loss} data-testid="auth.wipe.codes">
          {t(unsentCodesLost, { count: work.codes })}
        </p>
      )}
      {erase.busy || support.busy ? (
        <Spinner size={32} />
      ) : (
        <>
          {canExport && work && work.changes + work.uploads > 0 && (
            <>
              <IntentButton
                label={t(texts.exportBackup)}
                icon={mdiLockOutline}
                variant="outline"
                size="xl"
                onPress={support.run}
                testId="auth.wipe.export"
              />
              <p>{t(texts.whoOpensIt)}</p>
            </>
          )}
          <IntentButton
            label={t(texts.erase)}
            icon={mdiDeleteForeverOutline}
            intent="danger"
            size="xl"
            onPress={work && ask}
            testId="auth.wipe.confirm"
          />
          {isOtherShop && (
            <IntentButton
              label={t(signOutLabel)}
              variant="transparent"
              loading={signOut.busy}
              onPress={signOut.run}
              testId="auth.wipe.sign_out"
            />
          )}
        </>
      )}
    </BlockedPage>
  );
}
