/*
 * Renders and runs the dialog that `correctMoney` opens. One form serves all corrections: fields
 * that a correction does not ask for stay hidden, keep their starting values and are passed over
 * by the check. Saving turns the typed values into the entry for `correction.run`, and the wording
 * that comes back is shown in a snack once the dialog has closed.
 */
import { isValidElement } from 'react';
import type { PaymentMethod } from '#core/codes/payments.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { Announced } from '#core/ui/announced.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { missing, wrongAmount, wrongReason } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { useForm } from '#core/ui/form/use-form.ts';
import { useProblemText } from '#core/ui/form/use-problem-text.ts';
import { useSuggested } from '#core/ui/form/use-suggested.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { DialogMessage } from '#core/ui/modal/dialog-message.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { CashDrawer } from '#features/cash-register/index.ts';
import { PaymentAmountField } from '../../components/payment-amount-field.tsx';
import { PaymentMethodField } from '../../components/payment-method-field.tsx';
import { PaymentReferenceField } from '../../components/payment-reference-field.tsx';
import { ServerNeededNotice } from '../../components/server-needed-notice.tsx';
import { manualPaymentMethods, paymentSettingsProvider } from '../../data/payment-settings.ts';
import type { Correction, Wording } from './correct-money.tsx';
import * as texts from './texts.ts';

/**
 * What the form holds while somebody types. Unlike in the entry for `run`, the amount need not be
 * a number yet and the method may be missing.
 */
interface Typed {
  readonly amount: TypedNumber;
  readonly method: PaymentMethod | undefined;
  readonly reference: string;
  readonly reason: string;
}

/** The dialog for all corrections of money. `correction` says what it asks for. */
export function CorrectionDialog({ correction }: { correction: Correction }) {
  const t = useText();
  const say = useProblemText();
  const container = useContainer();
  const close = useClose<boolean>();
  // A correction that works offline counts as online here, which both hides the notice and keeps
  // the button usable.
  const isOnline = useWatch(isOnlineProvider) || correction.worksOffline === true;
  const methods = manualPaymentMethods(useWatch(paymentSettingsProvider));
  const { of, explanation, amount, returnsMoney = false, returnsCash = false } = correction;

  // A method that the settings no longer offer counts as not chosen. The check, the field and the
  // save all use this lookup, so they agree when the settings change while the dialog is open.
  const methodOf = (typed: Typed) => methods.find((offered) => offered === typed.method);
  // The amount starts at the highest possible one. If that is 0, `||` leaves the field empty
  // instead of showing a 0.
  const form = useForm<Typed, Wording>(
    { amount: amount?.most || undefined, method: useSuggested(methods[0]), reference: '', reason: '' },
    {
      of,
      // An amount is checked only if the correction asks for one, and a method only if money is
      // given back, because nobody could mend a problem in a hidden field. The reason is checked
      // for every correction.
      check: (typed): Problems<Typed> => ({
        amount: amount && amountProblem(typed.amount, amount.most),
        method: (returnsMoney && methodOf(typed) === undefined) || undefined,
        reason: wrongReason(typed.reason, textLimits.briefReason),
      }),
      save(typed, { id }) {
        // Falls back to 0 for dialogs without an amount field.
        const entered = numberIn(typed.amount) ?? 0;
        // Where the method field is shown, the check has already turned away a missing method.
        // Elsewhere the entry carries the suggested method or `'cash'` just to be complete; the
        // write-offs, the reversal and the deletion do not read it.
        return correction.run({ ...typed, amount: entered, method: methodOf(typed) ?? 'cash' }, id);
      },
      failed: texts.correctionNotSaved,
      done(result) {
        // The `true` is what `correctMoney` resolves to, so its caller can tell a finished
        // correction from a dialog that was closed.
        close(true);
        showSnack(container, say(result), { testId: 'correction-done' });
      },
    },
  );
  // Worked out again on each render, with 0 while no number is typed, so the warning can come and
  // go with the digits.
  const warning = correction.warning?.(numberIn(form.values.amount) ?? 0);
  return (
    <FormDialog
      title={say(correction.title)}
      form={form}
      saveLabel={t(correction.confirm)}
      cancelLabel={correction.keep && t(correction.keep)}
      saveIntent={correction.danger ? 'danger' : 'primary'}
      canSave={isOnline}
      testIds={{ save: 'correction-submit', cancel: 'correction-cancel', message: 'correction-error' }}
    >
      <DialogMessage>
        <p>{isValidElement(explanation) ? explanation : say(explanation)}</p>
      </DialogMessage>
      {!isOnline && <ServerNeededNotice testId="correction-offline" />}
      {amount && (
        <PaymentAmountField {...form.field('amount')} label={t(amount.label)} testId="correction-amount" />
      )}
      {returnsMoney && (
        <>
          <PaymentMethodField
            {...form.field('method')}
            label={t(texts.returnedBy)}
            value={methodOf(form.values)}
            methods={methods}
          />
          {methodOf(form.values) === 'cash' && <CashDrawer />}
          <PaymentReferenceField {...form.field('reference')} testId="correction-reference" />
        </>
      )}
      {returnsCash && <CashDrawer />}
      <Announced>{warning ? say(warning) : ''}</Announced>
      {warning && (
        <Note tone="danger" size="m" testId="correction-warning">
          {say(warning)}
        </Note>
      )}
      <TextField
        {...form.field('reason')}
        label={t(texts.reason)}
        helper={t(texts.reasonHint)}
        maxLength={2 * textLimits.briefReason}
        required
        testId="correction-reason"
      />
    </FormDialog>
  );
}

/**
 * Returns the first problem that applies: nothing typed, then a wrong amount, then one above
 * `most`. The limit itself is allowed: with `most` at 5000, 5000 is not too much, while 5001 gives
 * `atMost` with 5000 as its value.
 */
function amountProblem(typed: TypedNumber, most: number) {
  const isTooMuch = typeof typed === 'number' && typed > most;
  return (
    missing(typed) ??
    wrongAmount(typed) ??
    (isTooMuch ? { text: texts.atMost, amounts: { most } } : undefined)
  );
}
