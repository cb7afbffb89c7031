/*
 * Builds the workshop card of a case, with the unlock codes of its devices where both a permission
 * and a shop setting permit it. The current devices decide which codes are wanted; each one found
 * is revealed through the API and collected in a map, which the document builder receives. A code
 * that cannot be had does not stop the print: the card comes out without it and carries a warning.
 */
import { ApiError } from '#core/api/api-error.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { pendingItemSecrets } from '#core/db/tables/pending-item-secrets.ts';
import { caseSecretItemsProvider } from '#core/files/item-secrets/case-secret-items.ts';
import { type ItemSecret, itemSecretApiProvider } from '#core/files/item-secrets/item-secret-api.ts';
import { stillWaiting } from '#core/files/item-secrets/refused-codes.ts';
import { text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import { setting } from '#core/shop/tenant-settings.ts';
import { buildDocument } from '#documents/cases/build-document.ts';
import { type CaseDocumentsData, currentDevices } from '#documents/cases/case-documents-data.ts';
import type { DocumentPrintSettings } from '#documents/print-settings.ts';
import { printLoggerProvider } from '#printing/log/print-logger.ts';
import type { Paper } from '../print-subject.ts';

const printsSecretsSetting = setting('documents.workshop_card.print_secret', false);

const codeMissing = text(
  'Code de déverrouillage non imprimé : connexion requise.',
  'Unlock code not printed: a connection is required.',
  'لم يُطبع رمز الفتح: يلزم اتصال بالإنترنت.',
);

/**
 * Adds unlock codes to the workshop card, if the shop and the member's rights allow it. They are requested from the
 * server for each print, and never stored.
 */
export async function workshopCardWithCodes(
  container: Container,
  data: CaseDocumentsData,
  settings: DocumentPrintSettings,
): Promise<Paper> {
  const printCount = container.read(printLoggerProvider).countOf(data, 'workshop_card');
  const secrets = new Map<string, ItemSecret>();
  // Turns false only if a code is known to exist but is not on the card. Without the permission or
  // the setting nothing is looked up, so there is no warning either.
  let isComplete = true;
  const mayTell = container.read(currentPermissionsProvider).has('cases.view_secrets');
  if (mayTell && container.read(printsSecretsSetting)) {
    // Neither read depends on the other, so they run together. If one rejects, no card is built,
    // because the try below does not cover them.
    const [known, unsent] = await Promise.all([
      container.load(caseSecretItemsProvider(data.id)),
      container
        .read(appDatabaseProvider)
        .all(
          sql`SELECT case_item_id FROM ${pendingItemSecrets} WHERE case_id = ${data.id} AND ${stillWaiting}`,
          pick(pendingItemSecrets, 'caseItemId'),
        ),
    ]);
    for (const { id } of currentDevices(data)) {
      const codeOf = known.get(id);
      if (!codeOf) {
        // It was typed here, and has not reached the server yet.
        if (unsent.some(({ caseItemId }) => caseItemId === id)) isComplete = false;
        continue;
      }
      // Codes are revealed one at a time. An ApiError costs only this device its code; any other
      // error ends the whole card.
      try {
        secrets.set(id, await container.read(itemSecretApiProvider).reveal(data.id, codeOf));
      } catch (error) {
        if (!(error instanceof ApiError)) throw error;
        isComplete = false;
      }
    }
  }
  // With two codes, one revealed and one refused, the map has size 1: tellsSecrets is true and the
  // warning is set too.
  return {
    output: buildDocument(data, 'workshop_card', { settings, secrets, printCount }),
    tellsSecrets: secrets.size > 0,
    warning: isComplete ? undefined : codeMissing,
  };
}
