import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { ProgressBar } from '#core/ui/feedback/progress-bar.tsx';
import { Fact, Facts } from '#core/ui/figures/facts.tsx';
import { MoneyText, type MoneyTone } from '#core/ui/figures/money-text.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { caseBalanceProvider } from '#features/payments/data/index.ts';
import type { CaseSummary } from '../../data/case-summary.ts';
import styles from './case-amounts.module.css';
import { amounts, percentPaid } from './texts.ts';

/** The cost of a repair and its payments, for members who may see them. */
export function CaseAmounts({ repair }: { repair: CaseSummary }) {
  const maySee = useWatch(currentPermissionsProvider).has('payments.view') && !repair.demo;
  return maySee ? <Amounts caseId={repair.id} /> : null;
}

function Amounts({ caseId }: { caseId: string }) {
  const t = useText();
  const money = useWatch(caseBalanceProvider(caseId)).data;
  if (!money) return null;
  const { billedTotal, givenUp, balance } = money;
  // A debt that the shop has written off counts in `paidTotal`, but nobody paid it.
  const paid = money.paidTotal - givenUp;
  const figures: (readonly [name: keyof typeof amounts, amount: number, tone: MoneyTone])[] = [
    ['billed', billedTotal, 'neutral'],
    ['paid', paid, paid > 0 && balance <= 0 ? 'paid' : 'neutral'],
    ...(givenUp > 0 ? [['givenUp', givenUp, 'neutral'] as const] : []),
    ['balance', balance, 'signed'],
  ];
  return (
    <div className={styles.amounts} data-testid="case-amounts">
      <Facts short>
        {figures.map(([name, amount, tone]) => (
          <Fact key={name} label={t(amounts[name])} large testId={`case-amount-${name}`}>
            <MoneyText amount={amount} tone={tone} />
          </Fact>
        ))}
      </Facts>
      {paid > 0 && balance > 0 && <PaidShare paid={paid} of={billedTotal} />}
    </div>
  );
}

/** The progress of the payment, while the repair is partly paid. */
function PaidShare({ paid, of }: { paid: number; of: number }) {
  const t = useText();
  // Rounded down: 100 % must mean that nothing is left to pay.
  const label = t(percentPaid, { percent: Math.floor((paid * 100) / of) });
  return (
    <div data-testid="case-balance-progress">
      <ProgressBar label={label} value={paid / of} />
      <Note>{label}</Note>
    </div>
  );
}
