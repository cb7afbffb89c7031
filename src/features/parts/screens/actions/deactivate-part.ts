import { isOutOfReach } from '#core/api/api-error.ts';
import { refusedFields } from '#core/api/refused-fields.ts';
import { languageProvider } from '#core/l10n/language.ts';
import { textIn } from '#core/l10n/text.ts';
import { formatQuantity } from '#core/money/quantity.ts';
import type { Container } from '#core/providers/index.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import { partApiProvider } from '../../data/catalogue/part-api.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { deactivate, needsConnection } from '../../texts.ts';
import { stillInStock } from './texts.ts';

/** Takes a part out of the catalogue. Who has pieces left is asked before; the server may have a question of its own. */
export async function deactivatePart(container: Container, part: PartSummary): Promise<void> {
  const language = container.read(languageProvider);
  const t = textIn(language);
  const agrees = (message: string) =>
    confirmDanger(container, { title: t(deactivate), message, confirmLabel: t(deactivate) });

  const api = container.read(partApiProvider);
  const hasStock = part.trackStock && part.qtyCache > 0;
  const quantity = formatQuantity(part.qtyCache, language);
  if (hasStock && !(await agrees(t(stillInStock, { quantity })))) return;
  try {
    await api.deactivate(part.id, hasStock);
  } catch (error) {
    const question = hasStock ? undefined : refusedFields(error)?.get('confirm');
    if (question === undefined) return tellFailure(container, error);
    if (!(await agrees(question))) return;
    await api.deactivate(part.id, true).catch((failure) => tellFailure(container, failure));
  }
}

function tellFailure(container: Container, error: unknown): void {
  if (isOutOfReach(error)) showSnack(container, textIn(container.read(languageProvider))(needsConnection));
  else showFailure(container, error);
}
