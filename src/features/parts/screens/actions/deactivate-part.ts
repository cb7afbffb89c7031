/*
 * Turns the part's stock into a question, lets `withStockConsent` decide on asking it, and passes
 * the resulting consent on to the part API.
 */
import { languageProvider, screenTextProvider } from '#core/l10n/screen-language.ts';
import { formatQuantity } from '#core/money/quantity.ts';
import type { Container } from '#core/providers/index.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { partApiProvider } from '../../data/catalogue/part-api.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { deactivate } from '../../texts.ts';
import { withStockConsent } from '../stock-consent.ts';
import { stillInStock } from './texts.ts';

/** Removes a part from the catalogue. Asks first if there are pieces left. */
export async function deactivatePart(container: Container, part: PartSummary): Promise<void> {
  const t = container.read(screenTextProvider);
  const quantity = formatQuantity(part.qtyCache, container.read(languageProvider));
  // `stock` is 0 for a part that is not tracked and for a negative quantity: -3 gives 0, 4 stays
  // 4.
  const question = {
    stock: part.trackStock ? Math.max(0, part.qtyCache) : 0,
    title: t(deactivate),
    message: t(stillInStock, { quantity }),
    confirmLabel: t(deactivate),
  };
  // A failure is shown here and not thrown again, so a caller cannot tell from the promise whether
  // the part was deactivated.
  await withStockConsent(container, question, (consent) =>
    container.read(partApiProvider).deactivate(part.id, consent),
  ).catch((error) => showFailure(container, error));
}
