/*
 * Shows how a repair's bill will stand once the entered payment is made. The figures before it
 * come from the repair, those after it from `sumsAfter`, so the summary changes as the amount is
 * typed and stores nothing itself.
 */
import { paymentTypes } from '#core/codes/payments.ts';
import { credit } from '#core/l10n/customer-money.ts';
import { useText } from '#core/l10n/language.ts';
import { Totals } from '#core/ui/figures/totals.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { stampDutyTotals } from '../../components/stamp-duty-totals.ts';
import type { CaseBalance } from '../../data/case-balance.ts';
import { sumsAfter } from '../../data/collect/agreed-bill.ts';
import { balance, billed } from '../../texts.ts';
import { alreadyPaid, paidAfterwards, summary } from './texts.ts';

interface CollectSummaryProps {
  repair: CaseBalance;
  collection: { readonly amount: number; readonly stampDuty: number };
}

/** The balance of the repair after this payment, and the stamp duty that comes on top. */
export function CollectSummary({ repair, collection: { amount, stampDuty } }: CollectSummaryProps) {
  const t = useText();
  // Only `amount` goes in, because stamp duty does not reduce the debt. `paidTotal` includes what
  // was given up, so that is subtracted for the row of what was already paid: 6000 with 2000 given
  // up shows 4000. A balance below 0 is shown without its sign and labelled as credit.
  const after = sumsAfter(repair, amount);
  return (
    <Section title={t(summary)}>
      <Totals
        totals={[
          { label: t(billed), amount: repair.billedTotal },
          { label: t(alreadyPaid), amount: repair.paidTotal - repair.givenUp },
          { label: t(paidAfterwards), amount: after.paid },
          after.givenUp > 0 && { label: t(paymentTypes.labels.write_off), amount: after.givenUp },
          { label: t(after.balance < 0 ? credit : balance), amount: Math.abs(after.balance), sum: true },
          ...stampDutyTotals(t, { amount, stampDuty }),
        ]}
        testId="payment-summary"
      />
    </Section>
  );
}
