/*
 * Shows what is billed, paid and still due for a repair, and offers the ways to settle it. The
 * sign of `remaining` picks the branch: above zero there are the collect button and the debt
 * checkbox, otherwise a note about a surplus or a settled balance. The amounts come from the
 * caller, while shares, credit and permissions are watched here and update the section as they
 * change. Collecting goes through the payments feature, while an agreed debt is only written into
 * the form.
 */
import { mdiCashMultiple } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { paymentTypes } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { Totals } from '#core/ui/figures/totals.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { caseSharesProvider, creditFrom, customerCreditProvider } from '#features/payments/data/index.ts';
import { collectOnCase } from '#features/payments/index.ts';
import type { CaseSummary } from '../../../data/case-summary.ts';
import { mayLeaveDebtProvider } from '../../../data/workflow/may-leave-debt.ts';
import { nameDiagnosisFees } from '../../../data/workflow/name-diagnosis-fees.ts';
import type { HandOverFormFields } from './hand-over-fields.tsx';
import { type amountsDue, feesOf } from './hand-over-form.ts';
import * as texts from './texts.ts';

interface PaymentFieldsProps {
  repair: CaseSummary;
  amounts: ReturnType<typeof amountsDue>;
  /**
   * Its `agreedDebt` is an amount, not a yes or no. After agreeing to 2000, the checkbox stays
   * ticked if 1500 remains, but is unticked if 2500 remains. Unticking stores 0, which is below
   * any open balance.
   */
  form: HandOverFormFields;
}

/** What remains to be paid: it is collected now, or somebody agrees to a debt. */
export function PaymentFields({ repair, amounts, form }: PaymentFieldsProps) {
  const t = useText();
  const format = useFormats();
  // `remaining` is positive when the customer owes money and negative when too much was paid.
  const { billed, paid, remaining } = amounts;
  // Until the shares have loaded, the list is empty, so no write-off row is shown.
  const shares = useWatch(caseSharesProvider(repair.id)).data ?? [];
  // The sign is turned around, so that a surplus is passed as a positive amount: a `remaining` of
  // -500 becomes 500. The result is displayed only when nothing is due.
  const credit = creditFrom(shares, -remaining);
  // Write-offs are contained in `paid`, though the customer never handed over that money. They are
  // taken out of the paid row and get a row of their own: with 3000 paid, of which 1000 is written
  // off, the rows read 2000 and 1000.
  const givenUp = sumOf(
    shares.filter(({ type }) => type === 'write_off'),
    ({ amount }) => amount,
  );
  const customerCredit = useWatch(customerCreditProvider(repair.customerId)).data ?? 0;
  const mayLeaveDebt = useWatch(mayLeaveDebtProvider);
  // A member without this permission still sees the balance and the debt checkbox, but no collect
  // button.
  const mayCollect = useWatch(currentPermissionsProvider).has('payments.create') && !repair.demo;
  return (
    <Section title={t(texts.payment)}>
      <Stack>
        <Totals
          totals={[
            { label: t(texts.billed), amount: billed },
            { label: t(texts.paid), amount: paid - givenUp },
            givenUp > 0 && { label: t(paymentTypes.labels.write_off), amount: givenUp },
            { label: t(texts.remaining), amount: remaining, sum: true, testId: 'handover-remaining' },
          ]}
        />
        {remaining > 0 ? (
          <>
            {customerCredit > 0 && (
              <Note size="m" testId="handover-credit">
                {t(texts.hasCredit, { amount: format.money(customerCredit) })}
              </Note>
            )}
            {mayCollect && <CollectButton caseId={repair.id} billed={billed} fees={feesOf(form.values)} />}
            <Checkbox
              // The agreement holds for the amount that was shown. If more is due now, it has to be given again.
              checked={remaining <= form.values.agreedDebt}
              onChange={(agrees) => form.change({ agreedDebt: agrees ? remaining : 0 })}
              error={form.error('agreedDebt')}
              label={t(texts.leaveDebt)}
              detail={mayLeaveDebt ? format.money(remaining) : t(texts.permissionRequired)}
              disabled={!mayLeaveDebt}
              testId="handover-leave-debt"
            />
          </>
        ) : credit > 0 ? (
          <Note size="m" testId="handover-surplus">
            {t(texts.surplusIsCredit, { amount: format.money(credit) })}
          </Note>
        ) : (
          <Note>{t(repair.status === 'quote_refused' ? texts.nothingDue : texts.settled)}</Note>
        )}
      </Stack>
    </Section>
  );
}

interface CollectButtonProps {
  caseId: string;
  billed: number;
  /**
   * The fees typed into the form. An empty map means that there is nothing to store along with the
   * payment.
   */
  fees: ReadonlyMap<string, number>;
}

/**
 * A component of its own, so that its action hook exists only while the button is shown.
 * `PaymentFields` could not call that hook under a condition.
 */
function CollectButton({ caseId, billed, fees }: CollectButtonProps) {
  const t = useText();
  const container = useContainer();
  // With typed fees, `billed` is passed as the total, since the stored repair does not contain
  // them yet, and `store` writes them in the transaction it is given. Without fees, `undefined`
  // leaves the payment to the stored amounts.
  const collect = useAction(() =>
    // The customer pays the fees typed here, which are not stored yet. They are stored together with the payment.
    collectOnCase(
      container,
      caseId,
      fees.size > 0 ? { total: billed, store: (tx) => nameDiagnosisFees(tx, caseId, fees) } : undefined,
    ),
  );
  return (
    <IntentButton
      label={t(texts.collect)}
      icon={mdiCashMultiple}
      intent="positive"
      variant="outline"
      loading={collect.busy}
      onPress={collect.run}
      testId="handover-collect"
    />
  );
}
