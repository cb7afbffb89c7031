/*
 * Draws buttons that open a sample form in different presentations, or one of the ready-made
 * questions, and prints what came back. `ModalGallery` hands its container to `showModal` or to a
 * question, waits for the promise, and passes the result through `setAnswer` to the output at the
 * end. The form finds its own modal through `useClose`, so it can only be drawn as the content of
 * a modal: placed directly on the page, it would throw.
 */
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { cancel, deleteLabel, save } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '../actions/intent-button.tsx';
import { TextField } from '../fields/text-field.tsx';
import { missing } from '../form/checks.ts';
import { Sample } from '../gallery/sample.tsx';
import { askDiscount } from './ask-discount.tsx';
import { askReason } from './ask-reason.tsx';
import { confirm, confirmDanger } from './confirm.tsx';
import { ModalScaffold } from './modal-scaffold.tsx';
import { useClose } from './modal-scope.ts';
import type { ModalOptions } from './open-modals.ts';
import { showModal } from './show-modal.ts';

const editCustomer = text('Modifier le client', 'Edit customer', 'تعديل الزبون');
const name = text('Nom du client', 'Customer name', 'اسم الزبون');
const note = text('Note', 'Note', 'ملاحظة');
const deleteNote = text('Supprimer la note ?', 'Delete the note?', 'حذف الملاحظة؟');
const validate = text("Valider l'inventaire ?", 'Validate the count?', 'اعتماد الجرد؟');
const cancelRepair = text('Annuler la réparation', 'Cancel the repair', 'إلغاء الإصلاح');
const discount = text('Remise', 'Discount', 'تخفيض');
const kept = text(
  'Le client garde son historique de réparations.',
  'The customer keeps the repair history.',
  'يحتفظ الزبون بسجل إصلاحاته.',
);

/**
 * Labels alternate by index and carry a number: two fields give “Customer name 1” and “Note 2”.
 * The number also keeps them unique, which matters because they are the React keys. The fields
 * share one `value`, so typing in one changes them all, and the primary button closes the modal
 * with that text.
 */
function SampleForm({ fields = 2 }: { fields?: number }) {
  const t = useText();
  const container = useContainer();
  const close = useClose<string>();
  const [value, setValue] = useState('Amel Benali');
  return (
    <ModalScaffold title={t(editCustomer)} primaryLabel={t(save)} onPrimary={() => close(value)}>
      <div style={{ display: 'grid', gap: 16, paddingBlockStart: 8 }}>
        <p>{t(kept)}</p>
        {Array.from({ length: fields }, (_, index) => `${t(index % 2 ? note : name)} ${index + 1}`).map(
          (label) => (
            <TextField key={label} label={label} value={value} onChange={setValue} />
          ),
        )}
        <IntentButton
          label={t(deleteLabel)}
          variant="outline"
          intent="danger"
          testId="nested"
          onPress={async () => {
            // The question opens on top of this form, which stays in the list of modals below it.
            // Only a yes closes the form too, and without a result, so its opener gets undefined
            // just as after a dismissal. After a no, the form is still there with what was typed.
            if (await confirmDanger(container, { title: t(deleteNote) })) close();
          }}
        />
      </div>
    </ModalScaffold>
  );
}

export function ModalGallery() {
  const t = useText();
  const container = useContainer();
  // Undefined both before the first answer and after a dismissal. `JSON.stringify` returns
  // undefined for it instead of a string, hence the fallback in the output. A text result is shown
  // with its quotes.
  const [answer, setAnswer] = useState<unknown>();
  // Options left out get the defaults of `showModal`, so `{}` gives a dismissible modal of size m.
  // All these buttons open the same component, so a second press within `DOUBLE_TAP_MS` opens
  // nothing and sets the answer to undefined.
  const open = (id: string, options: ModalOptions, fields = 2) => (
    <IntentButton
      label={id}
      testId={id}
      variant="outline"
      onPress={async () => setAnswer(await showModal(container, <SampleForm fields={fields} />, options))}
    />
  );
  // Takes a function rather than a promise, as the question would otherwise open while the gallery
  // is being drawn.
  const ask = (id: string, question: () => Promise<unknown>) => (
    <IntentButton
      label={id}
      testId={id}
      variant="outline"
      onPress={async () => setAnswer(await question())}
    />
  );
  return (
    <>
      <Sample name="presentations">
        {open('size-s', { size: 's' })}
        {open('size-m', {})}
        {open('size-l', { size: 'l' }, 14)}
        {open('full-screen-on-phone', { fullScreenOnPhone: true })}
        {open('side-panel-on-wide', { sidePanelOnWide: true, size: 's' })}
        {open('not-dismissible', { dismissible: false })}
      </Sample>
      <Sample name="questions">
        {ask('confirm', () =>
          confirm(container, { title: t(validate), message: t(kept), intent: 'positive' }),
        )}
        {ask('confirm-danger', () => confirmDanger(container, { title: t(deleteNote) }))}
        {ask('reason-optional', () =>
          askReason(container, { of: 'optional reason', title: t(cancelRepair), confirmLabel: t(cancel) }),
        )}
        {ask('reason-required', () =>
          askReason(container, {
            of: 'reason',
            title: t(cancelRepair),
            message: t(kept),
            confirmLabel: t(cancelRepair),
            danger: true,
            required: true,
          }),
        )}
        {ask('discount', () =>
          askDiscount(container, {
            of: 'sale',
            title: t(discount),
            discount: { discountAmount: 0, discountPercentBp: 1250, discountReason: '' },
            price: 1_450_000,
            checkReason: missing,
            testIds: { value: 'value', percent: 'percent', remove: 'remove', save: 'save' },
          }),
        )}
        <output data-testid="answer">{JSON.stringify(answer) ?? 'undefined'}</output>
      </Sample>
    </>
  );
}
