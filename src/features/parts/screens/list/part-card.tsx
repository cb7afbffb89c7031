/*
 * Draws a part as a card with its photo, name, a line of facts and a stock badge. The money format
 * and the shop's currency are watched, so the price is redrawn when the currency changes.
 */
import { partQualities } from '#core/codes/parts.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { askedPrice } from '#core/money/asked-price.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import { useWatch } from '#core/providers/react.tsx';
import { ListCard } from '#core/ui/list/list-card.tsx';
import { PartName } from '../../components/part-name.tsx';
import { PartPhoto } from '../../components/part-photo.tsx';
import { StockBadge } from '../../components/stock-badge.tsx';
import { locationOf, type PartSummary } from '../../data/catalogue/part-summary.ts';
import { openPrice } from '../../texts.ts';

/** One part in the list on a phone. */
export function PartCard({ part }: { part: PartSummary }) {
  const t = useText();
  const format = useFormats();
  const currency = useWatch(shopCurrencyProvider);
  // SKU, quality, brand and location can be missing, and joinFacts gets them as they are. The last
  // entry is always filled: an open price shows its label, because the stored amount of 0 would
  // read as free.
  const facts = [
    part.sku,
    part.quality && t(partQualities.labels[part.quality]),
    part.brand,
    locationOf(part),
    part.priceMode === 'open' ? t(openPrice) : format.money(askedPrice(part.sellPrice, currency)),
  ];
  return (
    <ListCard
      start={<PartPhoto id={part.photoAttachmentId} size={40} />}
      title={<PartName part={part} />}
      details={joinFacts(facts)}
      end={<StockBadge part={part} />}
    />
  );
}
