import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { isOutOfReach } from '#core/api/api-error.ts';
import { refusedFields } from '#core/api/refused-fields.ts';
import { url } from '#core/api/url.ts';
import { asObject, required } from '#core/data/json-fields.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { parts } from '#core/db/tables/parts.ts';
import { languageProvider } from '#core/l10n/language.ts';
import { textIn } from '#core/l10n/text.ts';
import { formatQuantity } from '#core/money/quantity.ts';
import type { Container } from '#core/providers/index.ts';
import { storeAnsweredRows } from '#core/sync/pull/answered-rows.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { deactivate, needsConnection } from '../../texts.ts';
import { stillInStock } from './texts.ts';

/** Takes a part out of the catalogue. Who has pieces left is asked before; the server may have a question of its own. */
export async function deactivatePart(container: Container, part: PartSummary): Promise<void> {
  const language = container.read(languageProvider);
  const t = textIn(language);
  const agrees = (message: string) =>
    confirmDanger(container, { title: t(deactivate), message, confirmLabel: t(deactivate) });

  const hasStock = part.trackStock && part.qtyCache > 0;
  const quantity = formatQuantity(part.qtyCache, language);
  if (hasStock && !(await agrees(t(stillInStock, { quantity })))) return;
  try {
    await sendDeactivation(container, part.id, hasStock);
  } catch (error) {
    const question = hasStock ? undefined : refusedFields(error)?.get('confirm');
    if (question === undefined) return tellFailure(container, error);
    if (!(await agrees(question))) return;
    await sendDeactivation(container, part.id, true).catch((failure) => tellFailure(container, failure));
  }
}

async function sendDeactivation(container: Container, id: string, confirm: boolean): Promise<void> {
  const answer = asObject(
    await container
      .read(apiClientProvider)
      .call({ method: 'POST', path: url`/api/v1/parts/${id}/deactivate`, body: { confirm } }),
  );
  const part = required(answer, 'data', 'object');
  await container.read(appDatabaseProvider).transaction((tx) => storeAnsweredRows(tx, parts, [part]));
}

function tellFailure(container: Container, error: unknown): void {
  if (isOutOfReach(error)) showSnack(container, textIn(container.read(languageProvider))(needsConnection));
  else showFailure(container, error);
}
