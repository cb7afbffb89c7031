/*
 * Shows the totals of the listed sales as a scrolling row of tiles: number of sales, turnover,
 * margin if allowed, one tile per payment method and the amount on credit. The figures arrive
 * ready in `totals`; what is worked out here is the count without voided sales, the margin as a
 * share of turnover and the cash that lies in open sessions.
 */
import { paymentMethods } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { voidedBesides } from '#core/l10n/counts/sales.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { mulDiv } from '#core/money/mul-div.ts';
import { useWatch } from '#core/providers/react.tsx';
import { MetricTile } from '#core/ui/figures/metric-tile.tsx';
import { MetricTiles } from '#core/ui/figures/metric-tiles.tsx';
import { openCashSessionsProvider } from '#features/cash-register/data/index.ts';
import { paymentMethodIcons } from '#features/payments/index.ts';
import type { SaleTotals } from '../../data/history/sales-of-days.ts';
import { margin as marginLabel, onCredit as onCreditLabel } from '../../texts.ts';
import * as texts from './texts.ts';

interface SaleTotalsRowProps {
  totals: SaleTotals;
  showsMargin: boolean;
}

export function SaleTotalsRow({ totals, showsMargin }: SaleTotalsRowProps) {
  const t = useText();
  const format = useFormats();
  // `count` includes the voided sales: with 12 and 2 voided, the tile shows 10 and its caption
  // mentions the 2.
  const { count, voided, turnover, margin, onCredit } = totals;
  // Zero and undefined differ: 0 still puts the caption on the cash tile, as a session is open,
  // while undefined leaves it out.
  const inRegister = useCashInRegister(totals);
  // The margin's share is in ten-thousandths: a margin of 300 on a turnover of 1200 gives 2500, a
  // quarter. The caption is left out for a null margin and for a turnover of zero, which would be
  // divided by.
  return (
    <MetricTiles label={t(texts.totals)} scrolls testId="history-totals">
      <MetricTile
        label={t(texts.sales)}
        value={format.quantity(count - voided)}
        {...(voided > 0 && { caption: t(voidedBesides, { count: voided }) })}
        testId="history-total-count"
      />
      <MetricTile label={t(texts.turnover)} amount={turnover} testId="history-total-turnover" />
      {showsMargin && (
        <MetricTile
          label={t(marginLabel)}
          amount={margin}
          {...(margin !== null &&
            turnover > 0 && {
              caption: format.percent(mulDiv(margin, 10_000, turnover), { decimals: 1 }),
            })}
          testId="history-total-margin"
        />
      )}
      {totals.byMethod.map(({ method, amount }) => (
        <MetricTile
          key={method}
          label={t(paymentMethods.labels[method])}
          icon={paymentMethodIcons[method]}
          amount={amount}
          {...(method === 'cash' &&
            inRegister !== undefined && {
              caption: t(texts.inOpenRegister, { amount: format.money(inRegister) }),
            })}
          testId={`history-total-method-${method}`}
        />
      ))}
      <MetricTile
        label={t(onCreditLabel)}
        amount={onCredit}
        tone={onCredit > 0 ? 'debt' : 'neutral'}
        testId="history-total-credit"
      />
    </MetricTiles>
  );
}

/** The cash from the listed sales that is in the open drawer. Undefined if no cash session is open. */
function useCashInRegister({ cash }: SaleTotals): number | undefined {
  const open = useWatch(openCashSessionsProvider).data ?? [];
  // Data that has not loaded counts as no open session, too.
  if (open.length === 0) return undefined;
  // Several sessions can be open, and their cash is added up. With 500 in an open session and 300
  // in a closed one, the result is 500.
  const here = cash.filter(({ cashSessionId }) => open.some(({ id }) => id === cashSessionId));
  return sumOf(here, ({ amount }) => amount);
}
