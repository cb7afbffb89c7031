/*
 * Shows the totals of a period as a row of tiles: the collected amount, one tile for each entry of
 * `byMethod` in the order given, then the refunds. Nothing is summed here, so the figures are
 * exactly those in `totals`.
 */
import { paymentMethods } from '#core/codes/payments.ts';
import { useText } from '#core/l10n/language.ts';
import { MetricTile } from '#core/ui/figures/metric-tile.tsx';
import { MetricTiles } from '#core/ui/figures/metric-tiles.tsx';
import { paymentMethodIcons } from '../../components/payment-icons.ts';
import type { PaymentTotals } from '../../data/payments-of-days.ts';
import { refunds, totalCollected, totalsOfPeriod } from './texts.ts';

/**
 * Refunds are expected as a negative number: -500 gives their tile the `debt` tone, while 0 stays
 * `neutral`.
 */
export function PaymentTotalsRow({ totals }: { totals: PaymentTotals }) {
  const t = useText();
  return (
    <MetricTiles label={t(totalsOfPeriod)} scrolls testId="payments-totals">
      <MetricTile label={t(totalCollected)} amount={totals.collected} testId="payments-total-collected" />
      {totals.byMethod.map(({ method, amount }) => (
        <MetricTile
          key={method}
          label={t(paymentMethods.labels[method])}
          icon={paymentMethodIcons[method]}
          amount={amount}
          testId={`payments-total-${method}`}
        />
      ))}
      <MetricTile
        label={t(refunds)}
        amount={totals.refunds}
        tone={totals.refunds < 0 ? 'debt' : 'neutral'}
        testId="payments-total-refunds"
      />
    </MetricTiles>
  );
}
