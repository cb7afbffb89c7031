/*
 * Shows the total of the expenses in the chosen period, followed by one tile per category in the
 * order the totals supply. The sums arrive ready-made, so nothing is added up here.
 */
import { expenseCategories } from '#core/codes/payments.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { MetricTile } from '#core/ui/figures/metric-tile.tsx';
import { MetricTiles } from '#core/ui/figures/metric-tiles.tsx';
import { type ExpenseTotals, expensesPeriodProvider } from '../../data/expenses/expenses-of-days.ts';
import { monthTotal, monthTotals, periodTotal } from './texts.ts';

export function ExpenseTotalsRow({ totals }: { totals: ExpenseTotals }) {
  const t = useText();
  // Depends on the preset, not on the dates. A period picked by hand that happens to cover the
  // current month is still labelled as a period.
  const isMonth = useWatch(expensesPeriodProvider).preset === 'thisMonth';
  return (
    <MetricTiles label={t(monthTotals)} scrolls testId="expenses-totals">
      <MetricTile
        label={t(isMonth ? monthTotal : periodTotal)}
        amount={totals.amount}
        testId="expenses-total"
      />
      {totals.byCategory.map(({ category, amount }) => (
        <MetricTile
          key={category}
          label={t(expenseCategories.labels[category])}
          amount={amount}
          testId={`expenses-total-${category}`}
        />
      ))}
    </MetricTiles>
  );
}
