/*
 * Confirms a recorded sale in a dialog and leads on to the next one. The change, the amount left
 * on the account and the warning about negative stock each appear only if there is something to
 * tell. The main button, Enter and a scan all close the dialog, and a scan also passes its code to
 * `takeCode`, the same function that the search field uses. Printing does not close it, so the
 * change can still be read.
 */
import { mdiCheckCircleOutline, mdiPrinter } from '@mdi/js';
import { useEffect, useEffectEvent } from 'react';
import { inOwnDirection, isolate, listed } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { DialogMessage } from '#core/ui/modal/dialog-message.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { useGetsKeys } from '#core/ui/page/use-gets-keys.ts';
import { useScanner } from '#core/ui/scan/use-scanner.ts';
import { printSale } from '#features/printing/index.ts';
import { takeCode } from '../gallery/take-code.ts';
import type { SoldCart } from '../record-cart.ts';
import styles from './show-recorded-sale.module.css';
import * as texts from './texts.ts';

/** Shows the change to give back. Scanning the next article closes it, too. */
export function showRecordedSale(container: Container, sale: SoldCart): Promise<void> {
  return showModal<void>(container, <RecordedSale sale={sale} />, { size: 's' });
}

function RecordedSale({ sale }: { sale: SoldCart }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const close = useClose();
  const { id, number, changeDue, leftOnAccount, soldShort } = sale;
  // The container is read during rendering, since a hook cannot be called inside this callback.
  // `close` comes first, so `takeCode` starts only after the dialog was told to go.
  useScanner((code) => {
    close();
    return takeCode(container, code);
  });
  useEnter(() => close());
  return (
    <ModalScaffold
      title={t(texts.saleRecorded, { number: isolate(number) })}
      showCancel={false}
      actions={
        <IntentButton
          label={t(texts.printReceipt)}
          icon={mdiPrinter}
          intent="print"
          variant="outline"
          onPress={() => printSale(container, id)}
          testId="pos-print"
        />
      }
      primaryLabel={t(texts.newSale)}
      onPrimary={() => close()}
      testIds={{ primary: 'pos-new-sale' }}
    >
      <DialogMessage>
        <div className={styles.sale} data-testid="pos-done">
          <span className={styles.check}>
            <Icon path={mdiCheckCircleOutline} size={56} />
          </span>
          {changeDue > 0 && (
            <p className={styles.change} data-testid="pos-done-change">
              {t(texts.changeDue)}
              <strong>{format.money(changeDue)}</strong>
            </p>
          )}
          {leftOnAccount > 0 && (
            <p data-testid="pos-done-credit">
              {t(texts.leftOnAccount, { amount: format.money(leftOnAccount) })}
            </p>
          )}
          {soldShort.length > 0 && (
            <Note tone="danger">
              {t(texts.negativeStock, { names: listed(soldShort.map(inOwnDirection)) })}
            </Note>
          )}
        </div>
      </DialogMessage>
    </ModalScaffold>
  );
}

/** Enter starts the next sale, unless a button has the focus. */
function useEnter(goOn: () => void): void {
  const getsKeys = useGetsKeys();
  // An effect event sees the latest `goOn` and `getsKeys` without being a dependency of the
  // effect, so the listener need not be replaced at each render.
  const press = useEffectEvent((event: KeyboardEvent) => {
    // A focused button already answers Enter with a click. Without this test, Enter on the print
    // button would print and close the dialog as well.
    const isOnButton = event.target instanceof HTMLButtonElement;
    // A key that is held down fires again and again. Skipping the repeats keeps an Enter still
    // held from the step before from closing the dialog before anyone has read it.
    if (event.key === 'Enter' && !event.repeat && !isOnButton && getsKeys(event)) goOn();
  });
  // Listening on the window catches Enter wherever the focus is, even if no element in the dialog
  // has it. The listener goes away with the dialog, or later presses would still call `goOn`.
  useEffect(() => {
    addEventListener('keydown', press);
    return () => removeEventListener('keydown', press);
  }, []);
}
