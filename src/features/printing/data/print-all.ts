/*
 * Prints a list of documents one after another without asking for a printer or size, and sums up
 * the result in one message. Each subject gets its settings from the shop, then a printer and size
 * from the usual choice, and goes through its own PrintRun. A failure is noted and the loop goes
 * on, so that the message can count what came out and name the rest.
 */
import { documentTypes } from '#core/codes/printing.ts';
import { listed } from '#core/l10n/isolate.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import { text } from '#core/l10n/text.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import type { Container } from '#core/providers/index.ts';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { documentKinds } from '#documents/document-kinds.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { printerResolverProvider } from '#printing/printers/printers-controller.ts';
import { needsPrinter, usualChoice } from './print-choice.ts';
import { type PrintOutcome, PrintRun } from './print-run.ts';
import type { PrintSubject } from './print-subject.ts';

const allPrinted = text(
  'Documents imprimés : {count} sur {all}',
  'Documents printed: {count} of {all}',
  'المستندات المطبوعة: {count} من {all}',
);
const someNotPrinted = text('Non imprimés : {documents}', 'Not printed: {documents}', 'لم تُطبع: {documents}');

/** Prints several documents with their usual printers and settings. The result names those that failed. */
export async function printAll(
  container: Container,
  subjects: readonly PrintSubject[],
): Promise<PrintOutcome> {
  const missing: PrintSubject[] = [];
  for (const subject of subjects) {
    // After an error, isOut is what noteFailure returns, which must be falsy for the document to
    // count as missing. A missing printer or a cancelled dialog gives false without an error.
    const isOut = await printAsUsual(container, subject).catch((error) => noteFailure(container, error));
    if (!isOut) missing.push(subject);
  }
  const t = container.read(screenTextProvider);
  const documents = listed(missing.map(({ type }) => t(documentTypes.labels[type])));
  const all = subjects.length;
  const count = subjects.length - missing.length;
  // With 3 subjects and 1 missing, the first line says 2 of 3. If documents is empty, the filter
  // below drops the second line.
  const message = [t(allPrinted, { count, all }), documents && t(someNotPrinted, { documents })];
  return { isOut: true, message: message.filter(Boolean).join('\n') };
}

async function printAsUsual(container: Container, subject: PrintSubject): Promise<boolean> {
  const { type, sizes = documentKinds[type].sizes } = subject;
  const settings = resolveDocumentPrintSettings(container.read(tenantSettingsProvider), type, { sizes });
  const choice = usualChoice(container.read(printerResolverProvider), type, sizes, settings.size);
  if (needsPrinter(choice)) return false;
  // The chosen size replaces the one from the settings, so that the document is written for the
  // paper of its printer.
  const run = new PrintRun(container, { subject, settings: { ...settings, size: choice.size }, copies: 1 });
  return (await run.print(choice.printer, { asShown: true })).isOut;
}
