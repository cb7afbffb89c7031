import { useText } from '#core/l10n/language.ts';
import { askedPrice } from '#core/money/asked-price.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import { useWatch } from '#core/providers/react.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import type { PartSummary } from '../data/catalogue/part-summary.ts';
import { openPrice } from '../texts.ts';

/** What a customer is asked for a part, as on its label and at the counter. */
export function SellPrice({ part }: { part: Pick<PartSummary, 'priceMode' | 'sellPrice'> }) {
  const t = useText();
  const currency = useWatch(shopCurrencyProvider);
  return part.priceMode === 'open' ? (
    t(openPrice)
  ) : (
    <MoneyText amount={askedPrice(part.sellPrice, currency)} />
  );
}
