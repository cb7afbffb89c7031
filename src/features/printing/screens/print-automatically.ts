import { type DocumentType, documentTypes, type PrinterRole } from '#core/codes/printing.ts';
import { listed } from '#core/l10n/isolate.ts';
import { retry } from '#core/l10n/messages.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import { text } from '#core/l10n/text.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { mayOpenProvider } from '#core/navigation/may-open.ts';
import { navigatorProvider } from '#core/navigation/navigator.ts';
import type { Container } from '#core/providers/index.ts';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { type AutoPrintTrigger, automaticDocuments, documentKinds } from '#documents/document-kinds.ts';
import { paperSizes } from '#documents/paper-sizes.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { printersPath } from '#features/settings/index.ts';
import { isAutomatic } from '#printing/auto-print.ts';
import { roleFor } from '#printing/printers/printer-profile.ts';
import { printerResolverProvider } from '#printing/printers/printers-controller.ts';
import { needsPrinter, type PrintChoice, usualChoice } from '../data/print-choice.ts';
import { PrintRun } from '../data/print-run.ts';
import type { PrintSubject } from '../data/print-subject.ts';
import { setUp } from '../texts.ts';
import { missingPrinters } from './missing-printers.ts';
import { showPrintDialog } from './print-dialog/print-dialog.tsx';

const failedToPrint = text(
  'Impression automatique impossible : {documents}',
  'Automatic printing failed: {documents}',
  'تعذّرت الطباعة التلقائية: {documents}',
);

type SubjectOf = (type: DocumentType) => Promise<PrintSubject | undefined>;

interface AutomaticPrint {
  readonly type: DocumentType;
  readonly choice: PrintChoice;
}

/** A document that was not printed. Without a `run`, it cannot be printed again from the message. */
interface FailedPrint {
  readonly type: DocumentType;
  readonly run: PrintRun | undefined;
  /** The kind of printer that this device has not got. */
  readonly lacks?: PrinterRole;
}

/**
 * Prints documents automatically after an action, by the settings of the shop and this device. Do not wait for it.
 * Failures are shown in the snack bar, with a button to try again. `subjectOf` returns undefined if a document does not
 * exist.
 *
 *     void printAutomatically(container, 'cash_close', async () => dayReport(container, sessionId));
 */
export async function printAutomatically(
  container: Container,
  trigger: AutoPrintTrigger,
  subjectOf: SubjectOf,
): Promise<void> {
  const planned = automaticDocuments[trigger].flatMap((type: DocumentType): AutomaticPrint[] => {
    const choice = automaticChoice(container, type);
    return choice ? [{ type, choice }] : [];
  });
  const printers = new Set(planned.map(({ choice }) => choice.printer?.id));
  // Each printer gets its documents one after another, and different printers work at the same time.
  const lanes = [...printers].map(async (id) => {
    const failures: FailedPrint[] = [];
    for (const print of planned.filter(({ choice }) => choice.printer?.id === id)) {
      failures.push(...(await printOne(container, print, subjectOf)));
    }
    return failures;
  });
  const failed = (await Promise.all(lanes)).flat();
  if (failed.length === 0) return;
  const lacking = failed.flatMap(({ lacks }) => lacks ?? []);
  // Trying again is no help where only printers are missing.
  if (lacking.length === failed.length) tellOfMissing(container, new Set(lacking));
  else tellFailures(container, failed);
}

function tellOfMissing(container: Container, roles: ReadonlySet<PrinterRole>): void {
  const t = container.read(screenTextProvider);
  const maySetUp = container.read(mayOpenProvider)(printersPath);
  const showPrinters = () => container.read(navigatorProvider).go(printersPath);
  showSnack(container, missingPrinters(t, roles, maySetUp), {
    ...(maySetUp && { action: { label: t(setUp), onPress: showPrinters, testId: 'auto-print-set-up' } }),
    duration: 10_000,
    testId: 'auto-print-no-printer',
  });
}

function tellFailures(container: Container, failed: readonly FailedPrint[]): void {
  const t = container.read(screenTextProvider);
  const documents = listed(failed.map(({ type }) => t(documentTypes.labels[type])));
  async function printByHand(): Promise<void> {
    for (const { run } of failed) {
      // The user has left to set up a printer, so no further dialogs are opened.
      if (run && (await showPrintDialog(container, run.subject, run)) === 'setUp') return;
    }
  }
  showSnack(container, t(failedToPrint, { documents }), {
    ...(failed.some(({ run }) => run) && {
      action: { label: t(retry), onPress: printByHand, testId: 'auto-print-retry' },
    }),
    duration: 10_000,
    testId: 'auto-print-failed',
  });
}

/**
 * The printer for a document that is printed automatically. Undefined if it is not, or if there is no printer and only
 * the shop's setting asks for it.
 */
function automaticChoice(container: Container, type: DocumentType): PrintChoice | undefined {
  const settings = container.read(tenantSettingsProvider);
  const resolver = container.read(printerResolverProvider);
  const route = resolver.routeFor(type);
  if (!isAutomatic(route, settings)) return undefined;
  const { size } = resolveDocumentPrintSettings(settings, type);
  const choice = usualChoice(resolver, type, documentKinds[type].sizes, size);
  return route.autoPrint || !needsPrinter(choice) ? choice : undefined;
}

async function printOne(
  container: Container,
  { type, choice }: AutomaticPrint,
  subjectOf: SubjectOf,
): Promise<FailedPrint[]> {
  let run: PrintRun | undefined;
  try {
    const subject = await subjectOf(type);
    if (!subject) return [];
    const settings = resolveDocumentPrintSettings(container.read(tenantSettingsProvider), type);
    run = new PrintRun(container, { subject, settings: { ...settings, size: choice.size } });
    if (needsPrinter(choice)) return [{ type, run, lacks: roleFor(paperSizes[choice.size].layout) }];
    await run.print(choice.printer, { asShown: true });
    return [];
  } catch (error) {
    noteFailure(container, error);
    return [{ type, run }];
  }
}
