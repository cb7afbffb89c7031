import { useText } from '#core/l10n/language.ts';
import { Totals } from '#core/ui/figures/totals.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import type { CaseBalance } from '../../data/case-balance.ts';
import { balance, billed, credit, stampDuty as stampDutyLabel } from '../../texts.ts';
import { alreadyPaid, paidAfterwards, summary, toCollect } from './texts.ts';

interface CollectSummaryProps {
  repair: CaseBalance;
  collection: { readonly amount: number; readonly stampDuty: number };
}

/** The balance of the repair after this payment, and the stamp duty that comes on top. */
export function CollectSummary({ repair, collection: { amount, stampDuty } }: CollectSummaryProps) {
  const t = useText();
  const left = repair.balance - amount;
  return (
    <Section title={t(summary)}>
      <Totals
        totals={[
          { label: t(billed), amount: repair.billedTotal },
          { label: t(alreadyPaid), amount: repair.paidTotal },
          { label: t(paidAfterwards), amount: repair.paidTotal + amount },
          { label: t(left < 0 ? credit : balance), amount: Math.abs(left), sum: true },
          stampDuty > 0 && { label: t(stampDutyLabel), amount: stampDuty },
          stampDuty > 0 && { label: t(toCollect), amount: amount + stampDuty, sum: true },
        ]}
        testId="payment-summary"
      />
    </Section>
  );
}
