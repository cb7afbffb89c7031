import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/index.ts';
import { Fact, Facts } from '#core/ui/figures/facts.tsx';
import { MoneyText, type MoneyTone } from '#core/ui/figures/money-text.tsx';
import { caseBalanceProvider } from '#features/payments/index.ts';
import type { CaseSummary } from '../../data/case-summary.ts';
import { amounts } from './texts.ts';

/** What a repair costs and what of it is paid, for those who may know. */
export function CaseAmounts({ repair }: { repair: CaseSummary }) {
  const maySee = useWatch(currentPermissionsProvider).has('payments.view') && !repair.demo;
  return maySee ? <Amounts caseId={repair.id} /> : null;
}

function Amounts({ caseId }: { caseId: string }) {
  const t = useText();
  const money = useWatch(caseBalanceProvider(caseId)).data;
  if (!money) return null;
  const { billedTotal, paidTotal, balance } = money;
  const figures: [name: keyof typeof amounts, amount: number, tone: MoneyTone][] = [
    ['billed', billedTotal, 'neutral'],
    ['paid', paidTotal, paidTotal > 0 && balance <= 0 ? 'paid' : 'neutral'],
    ['balance', balance, 'signed'],
  ];
  return (
    <Facts testId="case-amounts">
      {figures.map(([name, amount, tone]) => (
        <Fact key={name} label={t(amounts[name])} large testId={`case-amount-${name}`}>
          <MoneyText amount={amount} tone={tone} />
        </Fact>
      ))}
    </Facts>
  );
}
