/*
 * Shows the key figures of the used device stock as a row of tiles. One provider delivers the
 * counts and amounts; the component turns them into a table of tiles, drops the ones that have
 * nothing to count and renders the rest. Amounts that tell what devices cost appear only when the
 * figures include costs.
 */
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { MetricTile } from '#core/ui/figures/metric-tile.tsx';
import { MetricTiles } from '#core/ui/figures/metric-tiles.tsx';
import { stockFiguresProvider } from '../../data/stock/stock-figures.ts';
import * as texts from './texts.ts';

/** Figures about the used devices in stock and this month's sales. */
export function StockTiles() {
  const t = useText();
  const format = useFormats();
  const figures = useWatch(stockFiguresProvider).data;
  // Renders nothing until there are figures, so no zeros appear that could be taken for real
  // counts.
  if (!figures) return null;
  // May be absent. The stock tile then shows just the asking total, and the tiles for bought and
  // sold go without a caption.
  const { costs } = figures;
  const asked = t(texts.asked, { amount: format.money(figures.asked) });
  // The order of the entries is the order on the screen, and each name also ends the test id of
  // its tile, so renaming one changes that id.
  const tiles = {
    in_stock: {
      label: texts.inStock,
      count: figures.inStock,
      caption: costs ? joinFacts([t(texts.bought, { amount: format.money(costs.inStock) }), asked]) : asked,
    },
    reserved: { label: texts.reserved, count: figures.reserved, caption: t(texts.forCustomer) },
    bought: {
      label: texts.boughtThisMonth,
      count: figures.bought,
      caption: costs && t(texts.paidOut, { amount: format.money(costs.bought) }),
    },
    sold: {
      label: texts.soldThisMonth,
      count: figures.sold,
      caption: costs && t(texts.margin, { amount: format.money(costs.margin) }),
    },
    seized: { label: texts.seized, count: figures.seized, caption: t(texts.notForSale) },
  };
  // The stock tile stays even at 0, so the row is never empty. With 0 in stock, 2 reserved and
  // nothing else, two tiles remain. A tile without a caption gets no caption property at all,
  // rather than an undefined one.
  return (
    <MetricTiles label={t(texts.stock)} scrolls testId="used-devices-kpis">
      {/* The list gets the room of what is not there. */}
      {Object.entries(tiles)
        .filter(([key, { count }]) => count > 0 || key === 'in_stock')
        .map(([key, { label, count, caption }]) => (
          <MetricTile
            key={key}
            label={t(label)}
            value={format.quantity(count)}
            {...(caption && { caption })}
            testId={`used-devices-kpi-${key}`}
          />
        ))}
    </MetricTiles>
  );
}
