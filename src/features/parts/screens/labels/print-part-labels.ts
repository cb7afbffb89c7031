/*
 * Opens the print dialog for part labels and hands it a function that builds them. The shop's time
 * zone and currency are read once, before the dialog opens, while the label settings come from the
 * dialog when it calls write.
 */
import { shopCurrencyProvider } from '#core/money/currency.ts';
import type { Container } from '#core/providers/index.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { documentTexts } from '#documents/document-texts.ts';
import { partLabel } from '#documents/parts/part-label.ts';
import { showPrintDialog } from '#features/printing/index.ts';
import { hasOpenPrice } from '../../data/catalogue/part-price.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';

/** Offers to print labels for parts or their shelves. */
export function printPartLabels(container: Container, parts: readonly PartSummary[]): Promise<unknown> {
  const zone = container.read(shopZoneProvider);
  const currency = container.read(shopCurrencyProvider);
  return showPrintDialog(container, {
    type: 'part_label',
    mostCopies: 99,
    write(settings) {
      const t = documentTexts({ ...settings, zone });
      const labels = parts.map((part) => {
        // An open-priced part is saved with a selling price of 0, so the price is left out instead
        // of printing that figure.
        const price = hasOpenPrice(part) ? undefined : part.sellPrice;
        // The price has to come after the spread part to take effect.
        return partLabel({ ...part, price, currency }, settings, t);
      });
      return { labels, reference: 'etiquettes-pieces' };
    },
  });
}
