/*
 * Exports a list by asking the server first and writing the file on the device if the server gives
 * none. `askServer` has three outcomes: a file, `'later'` when the server will finish it
 * afterwards, or undefined, which sends `exportList` on to `writeFile`. Both kinds of file go
 * through the same delivery, and errors that get this far are noted and shown as one general
 * message.
 */
import { ApiError } from '#core/api/api-error.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sampleRowIds } from '#core/db/sample-rows.ts';
import { deliverFileProvider } from '#core/device/capabilities.ts';
import { languageProvider, screenTextProvider } from '#core/l10n/screen-language.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import type { Container } from '#core/providers/index.ts';
import { hasUnsentChanges } from '#core/sync/outbox.ts';
import { syncStatusProvider } from '#core/sync/sync-status.ts';
import { clockProvider } from '#core/time/clock.ts';
import { fileStamp } from '#core/time/file-stamp.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { type ExportFormat, mimeTypes, writeSheet } from './export-format.ts';
import type { ExportTable } from './export-table.ts';
import { exportsApiProvider } from './exports-api.ts';
import { sheetOf } from './sheet.ts';
import { comesLater } from './texts.ts';

const exported = text('Fichier exporté', 'File exported', 'تم تصدير الملف');
const failed = text("L'export a échoué", 'Export failed', 'فشل التصدير');

/** Writes a list into a file, gives it to the user, and reports how it went. */
export async function exportList<Row>(
  container: Container,
  table: ExportTable<Row>,
  rows: () => Promise<readonly Row[]>,
  format: ExportFormat,
): Promise<void> {
  const say = (message: Text) => showSnack(container, container.read(screenTextProvider)(message));
  try {
    // `rows()` is called only when the server gave nothing, so a server export does not load the
    // list.
    const file =
      (await askServer(container, table, format)) ??
      (await writeFile(container, table, await rows(), format));
    // A false answer from the delivery shows no message, neither success nor failure.
    if (file === 'later') say(comesLater);
    else if (await container.read(deliverFileProvider)(file)) say(exported);
  } catch (error) {
    noteFailure(container, error);
    say(failed);
  }
}

/**
 * Undefined if the server cannot write the list, or does not know all of it yet. The device then does, as it has the rows too.
 */
async function askServer(
  container: Container,
  { server }: ExportTable<never>,
  format: ExportFormat,
): Promise<File | 'later' | undefined> {
  // Empty filters `{}` are truthy and still go to the server; only undefined filters rule it out.
  if (!server?.filters || container.read(syncStatusProvider).state === 'offline') return undefined;
  // The server's file would lack changes that are still waiting on this device.
  if (await hasUnsentChanges(container.read(appDatabaseProvider))) return undefined;
  const { resource, columns, filters } = server;
  const request = { resource, columns, filters, format, locale: container.read(languageProvider) };
  try {
    // The API's undefined means "accepted, but not ready". It becomes `'later'` here, since
    // undefined from this function makes the device write a second file.
    return (await container.read(exportsApiProvider).requestTableExport(request)) ?? 'later';
  } catch (error) {
    // A refused or unreachable server is no failure of the export, but any other error goes to the
    // catch in `exportList`.
    if (error instanceof ApiError) return undefined;
    throw error;
  }
}

async function writeFile<Row>(
  container: Container,
  table: ExportTable<Row>,
  rows: readonly Row[],
  format: ExportFormat,
): Promise<File> {
  const locale = { language: container.read(languageProvider), zone: container.read(shopZoneProvider) };
  const samples = await sampleRowIds(container.read(appDatabaseProvider));
  const real = rows.filter((row) => !belongsTo(samples, row));
  const bytes = await writeSheet(sheetOf(table, real, locale), format, locale);
  // For example `ventes-20260331-0905.csv`, with the time in the shop's zone.
  const name = `${table.name}-${fileStamp(container.read(clockProvider)(), locale.zone)}.${format}`;
  return new File([bytes], name, { type: mimeTypes[format] });
}

/** Whether one of these ids belongs to the row, or to a record that the row points to. */
function belongsTo(ids: ReadonlySet<string>, row: unknown): boolean {
  const { id, caseId, customerId, partId, attachableId } = row as Readonly<
    Record<string, string | undefined>
  >;
  // Rows lack some of these fields, so undefined ones are skipped.
  return [id, caseId, customerId, partId, attachableId].some(
    (known) => known !== undefined && ids.has(known),
  );
}
