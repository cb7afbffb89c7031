/*
 * Shows the stock, the sell price and, if there is one, the buy price of a part as large figures.
 * The first two use shared components that take the whole part, while the buy price is a plain
 * amount and is checked here.
 */
import { useText } from '#core/l10n/language.ts';
import { Fact, Facts } from '#core/ui/figures/facts.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { SellPrice } from '../../components/sell-price.tsx';
import { StockBadge } from '../../components/stock-badge.tsx';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { partFields } from '../../texts.ts';

/** The most important figures of a part: its stock and its prices. */
export function PartFigures({ part }: { part: PartSummary }) {
  const t = useText();
  // Null removes the figure together with its label, but a price of 0 is still shown.
  const { buyPrice } = part;
  return (
    <Facts short testId="part-figures">
      <Fact label={t(partFields.stock)} large testId="part-figure-stock">
        <StockBadge part={part} compact showsReserved={false} />
      </Fact>
      <Fact label={t(partFields.sellPrice)} large testId="part-figure-sell">
        <SellPrice part={part} />
      </Fact>
      {buyPrice !== null && (
        <Fact label={t(partFields.buyPrice)} large testId="part-figure-buy">
          <MoneyText amount={buyPrice} />
        </Fact>
      )}
    </Facts>
  );
}
