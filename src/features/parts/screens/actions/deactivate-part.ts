import { refusedFields } from '#core/api/refused-fields.ts';
import { languageProvider, screenTextProvider } from '#core/l10n/screen-language.ts';
import { formatQuantity } from '#core/money/quantity.ts';
import type { Container } from '#core/providers/index.ts';
import { decidedOn } from '#core/seen/decided-on.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import { partApiProvider, type StockConsent } from '../../data/catalogue/part-api.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { deactivate } from '../../texts.ts';
import { stillInStock } from './texts.ts';

/**
 * Removes a part from the catalogue. It asks first if there are pieces left, and passes on questions of the server.
 */
export async function deactivatePart(container: Container, part: PartSummary): Promise<void> {
  const language = container.read(languageProvider);
  const t = container.read(screenTextProvider);
  const agrees = (message: string) =>
    confirmDanger(container, { title: t(deactivate), message, confirmLabel: t(deactivate) });

  const takeOut = (consent: StockConsent) => container.read(partApiProvider).deactivate(part.id, consent);
  const hasStock = part.trackStock && part.qtyCache > 0;
  const quantity = formatQuantity(part.qtyCache, language);
  if (hasStock && !(await agrees(t(stillInStock, { quantity })))) return;
  try {
    if (!hasStock) await takeOut({ confirm: false });
    else await decidedOn(container, { stock: part.qtyCache }, (seen) => takeOut({ confirm: true, seen }));
  } catch (error) {
    const question = hasStock ? undefined : refusedFields(error)?.get('confirm');
    if (question === undefined) return showFailure(container, error);
    if (!(await agrees(question))) return;
    await takeOut({ confirm: true }).catch((failure) => showFailure(container, failure));
  }
}
