/*
 * Asks for a reason, a confirming word and, where money was received, what becomes of it, then
 * cancels the repair in one transaction. The figures are read live while the dialog is open, so a
 * choice about the money is stored together with the sum it was made for and lapses when that sum
 * changes. The sum on screen also goes along with the save. Closing with true is what tells the
 * caller that the repair was cancelled.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import {
  type CancelReason,
  cancelReasons,
  type PaymentHandling,
  paymentHandlings,
} from '#core/codes/cases.ts';
import { sameValue } from '#core/data/same-value.ts';
import { normaliseSearchName } from '#core/data/search-name.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { optionalNote } from '#core/l10n/words.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { untilRead } from '#core/providers/until-read.ts';
import { decidedOn } from '#core/seen/decided-on.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { ChipField } from '#core/ui/fields/chip-field.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { RadioGroup } from '#core/ui/fields/radio-group.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { CashDrawer } from '#features/cash-register/index.ts';
import { casePartLinesProvider } from '#features/parts/data/index.ts';
import { LeavingParts } from '#features/parts/index.ts';
import {
  heldForRepairProvider,
  type MoneyBack,
  moneyBackOf,
  takenFrom,
} from '#features/payments/data/index.ts';
import { useMoneyBackText } from '#features/payments/index.ts';
import { billedCaseProvider } from '../../../data/bill/case-content.ts';
import { paidForVisit } from '../../../data/bill/paid-for-visit.ts';
import { type CaseSummary, caseDisplayReference } from '../../../data/case-summary.ts';
import { caseDetailProvider, devicesOfCurrentCycle } from '../../../data/detail/case-detail.ts';
import { cancelCase } from '../../../data/workflow/cancel.ts';
import { canComeBack } from '../../../data/workflow/case-transitions.ts';
import { notSaved } from '../texts.ts';
import * as texts from './texts.ts';

/**
 * Cancels a repair that nobody has begun with, and settles what was paid for it. Resolves to true if it was cancelled.
 */
export async function openCancel(container: Container, repair: CaseSummary): Promise<boolean> {
  const { id } = repair;
  // The dialog can't be confirmed before the bill and the held payments are known. Waiting here
  // lets it open with its figures instead of a disabled button.
  await untilRead(container, [billedCaseProvider(id), heldForRepairProvider(id), casePartLinesProvider(id)]);
  // Leaving the dialog without cancelling gives something other than true, which becomes false
  // here.
  return (await showModal<boolean>(container, <CancelDialog opened={repair} />)) === true;
}

/**
 * What is typed and chosen in the dialog. The reason and the handling start undefined, so that
 * neither is decided by a default.
 */
interface Cancellation {
  readonly reason: CancelReason | undefined;
  /**
   * May stay empty unless the reason is "other", which says nothing by itself.
   */
  readonly note: string;
  /**
   * The choice as it was made. Read it through handlingOf, which drops it when the sum has
   * changed.
   */
  readonly paymentHandling: PaymentHandling | undefined;
  /** The money that the choice was made for. If it is another sum now, somebody has to choose again. */
  readonly chosenFor: MoneyBack | undefined;
  /** A word that has to be typed, so that nobody cancels a repair by accident. */
  readonly word: string;
}

const untouched: Cancellation = {
  reason: undefined,
  note: '',
  paymentHandling: undefined,
  chosenFor: undefined,
  word: '',
};

function CancelDialog({ opened }: { opened: CaseSummary }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const close = useClose<boolean>();
  // Without this permission the refund option is shown but can't be chosen; the other ways to
  // handle the money stay open.
  const mayRefund = useWatch(currentPermissionsProvider).has('payments.refund');
  // Follows the repair live: a colleague may diagnose it or take a payment while this is open.
  const detail = useWatch(caseDetailProvider(opened.id)).data;
  // Until the details have loaded, the dialog works with the summary it was opened with. That one
  // may be older, but it is the same repair.
  const repair = detail?.summary ?? opened;
  // Nothing was repaired in a cancelled visit, so each device of the current cycle is passed on as
  // not repaired to the part of the dialog about its parts.
  const devices = detail ? devicesOfCurrentCycle(detail).map(({ id }) => ({ id, isRepaired: false })) : [];
  const billed = useWatch(billedCaseProvider(repair.id)).data;
  // Zero also stands for a bill that hasn't loaded. That can't let a cancellation through without
  // a choice, because the save button stays disabled until the bill is there.
  const received = billed ? paidForVisit(billed) : 0;
  const held = useWatch(heldForRepairProvider(repair.id)).data;
  // Works out what a refund would give back, from the held payments and the sum received for this
  // visit. The same value labels the refund option, marks the choice and goes along with the save,
  // so all three speak of one sum.
  const back = moneyBackOf(takenFrom(held ?? [], received));
  const tellBack = useMoneyBackText();
  // Suppose refund was chosen while 2000 was to go back, and a colleague then takes another 500.
  // The stored sum no longer equals the present one, so the choice reads as undefined, the radio
  // buttons show none chosen and the check asks again. The comparison is by value, since the sum
  // is worked out anew at each render.
  const handlingOf = ({ paymentHandling, chosenFor }: Cancellation) =>
    sameValue(chosenFor, back) ? paymentHandling : undefined;
  const reference = caseDisplayReference(repair);
  // The repair's id is part of the key, so this form is told apart from the same dialog for
  // another repair.
  const form = useForm(untouched, {
    of: `cancel-repair ${repair.id}`,
    // The check gets the filtered handling, not the stored one; otherwise a choice made for an
    // older sum would still pass.
    check: (typed) => checkCancellation({ ...typed, paymentHandling: handlingOf(typed) }, received > 0),
    // The check has made sure of a reason, hence the assertion. The sum shown in the dialog goes
    // through decidedOn, and what that returns as seen travels with the cancellation, so the
    // transaction knows which figures the decision rested on.
    save: ({ reason, note, paymentHandling }) =>
      decidedOn(container, back, (seen) =>
        container
          .read(syncWriterProvider)
          .transaction(cancelCase, { caseId: repair.id, reason: reason!, note, paymentHandling, seen }),
      ),
    // Only a finished save gets here, so true is never reported for a cancellation that failed.
    done() {
      close(true);
      showSnack(container, t(texts.cancelled, { reference }));
    },
    failed: notSaved,
  });
  const { reason, word } = form.values;
  // Filtered again for display: the chosen radio button and the cash drawer have to follow the
  // same rule as the check, or the dialog would show a choice that it doesn't accept.
  const paymentHandling = handlingOf(form.values);
  return (
    <FormDialog
      title={t(texts.title, { reference: isolate(reference) })}
      form={form}
      saveLabel={t(texts.cancelRepair)}
      saveIntent="danger"
      canSave={billed !== undefined && held !== undefined && isSameWord(word, t(texts.word))}
      cancelLabel={t(texts.keepRepair)}
      closesAtOnce
      testIds={{ save: 'cancel-confirm', cancel: 'cancel-keep' }}
    >
      {!canComeBack({ ...repair, status: 'cancelled' }) && <p>{t(texts.staysCancelled)}</p>}
      <ChipField
        {...form.field('reason')}
        label={t(texts.reason)}
        options={codeOptions(t, cancelReasons, 'cancel-reason')}
        required
      />
      <TextField
        {...form.field('note')}
        label={t(optionalNote)}
        required={reason === 'other'}
        maxLength={textLimits.note}
        testId="cancel-note"
      />
      <LeavingParts caseId={repair.id} devices={devices} />
      {received > 0 && (
        <RadioGroup
          value={paymentHandling}
          onChange={(chosen) => form.change({ paymentHandling: chosen, chosenFor: back })}
          error={form.error('paymentHandling')}
          label={`${t(texts.received)} · ${format.money(received)}`}
          options={codeOptions(t, paymentHandlings, 'cancel-handling').map((option) => ({
            ...option,
            detail: option.value === 'refund' ? tellBack(back) : undefined,
            disabled: option.value === 'refund' && !mayRefund,
          }))}
          required
        />
      )}
      {paymentHandling === 'refund' && back.cash > 0 && <CashDrawer />}
      <TextField
        {...form.field('word')}
        label={t(texts.typeWord, { word: t(texts.word) })}
        required
        testId="cancel-confirm-word"
      />
    </FormDialog>
  );
}

/**
 * Lists what is still lacking, with undefined for a field that is in order. The confirming word
 * isn't among them: it keeps the save button disabled instead. With nothing received, the question
 * about the money isn't shown, so no answer to it is demanded either.
 */
function checkCancellation(
  { reason, note, paymentHandling }: Cancellation,
  isPaid: boolean,
): Problems<Cancellation> {
  return {
    reason: reason ? undefined : texts.chooseOption,
    note: reason === 'other' && !note.trim() ? texts.noteNeeded : undefined,
    paymentHandling: isPaid && !paymentHandling ? texts.chooseHandling : undefined,
  };
}

/** Compares the typed word without regard to blanks, case and signs that many leave out: «الغاء» is «إلغاء». */
function isSameWord(typed: string, word: string): boolean {
  // Both sides go through the same steps, so the expected word may itself contain signs or spaces
  // that get dropped. Spaces are removed after normalising, inside the word too: "can cel" equals
  // "cancel".
  const plain = (text: string) => normaliseSearchName(text).replaceAll(' ', '');
  return plain(typed) === plain(word);
}
