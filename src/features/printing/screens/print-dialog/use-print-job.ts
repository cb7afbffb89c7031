/*
 * Combines the shop's print settings, the device's printers and what the user has changed into the
 * state and actions of one print dialog. React state holds the user's changes, and undefined there
 * means that the usual value still applies. Printer and size travel together as one choice,
 * because changing one can affect the other. Printing turns the current values into an order and
 * hands it to a run, which is kept so that a second attempt can continue it.
 */
import { useMemo, useState } from 'react';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { documentKinds } from '#documents/document-kinds.ts';
import type { DocumentSize } from '#documents/paper-sizes.ts';
import { type DocumentLanguage, resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import {
  type PrinterProfile,
  rollIn,
  takesAny,
  usesSystemDialog,
} from '#printing/printers/printer-profile.ts';
import {
  printerResolverProvider,
  printersControllerProvider,
  printersProvider,
} from '#printing/printers/printers-controller.ts';
import { type PrintChoice, usualChoice, withPrinter, withSize } from '../../data/print-choice.ts';
import { type PrintOutcome, PrintRun } from '../../data/print-run.ts';
import type { PrintSubject } from '../../data/print-subject.ts';
import { shareAsPdf } from '../../data/share-as-pdf.ts';

export type PrintJob = ReturnType<typeof usePrintJob>;

/** The state and actions of a print dialog. `started` is a print that failed, to continue with. */
export function usePrintJob(subject: PrintSubject, started?: PrintRun) {
  const { type, sizes = documentKinds[type].sizes } = subject;
  const container = useContainer();
  const resolver = useWatch(printerResolverProvider);
  const shop = useWatch(tenantSettingsProvider);
  const [run, setRun] = useState(started);
  const [language, setLanguage] = useState<DocumentLanguage>();
  const [hidesDetail, setHidesDetail] = useState<boolean>();
  const [copies, setCopies] = useState<number>();
  const [alwaysUse, setAlwaysUse] = useState(false);
  const [chosen, setChosen] = useState<PrintChoice>();

  // Resolved without the chosen language, so that `usualLanguage` below stays the same after the
  // user picks another one.
  const usual = useMemo(() => resolveDocumentPrintSettings(shop, type, { sizes }), [shop, type, sizes]);
  const choice = chosen ?? usualChoice(resolver, type, sizes, usual.size);
  const { size, printer } = choice;
  const settings = useMemo(() => {
    const resolved = resolveDocumentPrintSettings(shop, type, { sizes, language });
    return { ...resolved, size, hidePartsDetail: hidesDetail ?? resolved.hidePartsDetail };
  }, [shop, type, sizes, language, size, hidesDetail]);
  const usualLanguage: DocumentLanguage = usual.bilingual ? 'fr_ar' : usual.language;
  // A receipt printer that goes through the system dialog does not count here, so its roll and its
  // own number of copies are not used.
  const tickets = printer?.role === 'receipt' && !usesSystemDialog(printer) ? printer : undefined;

  async function print(on: PrintChoice = choice): Promise<PrintOutcome> {
    // `printOn` can bring another size than the one in `settings`, so the size is taken from the
    // choice that is printed.
    const order = { subject, settings: { ...settings, size: on.size }, copies };
    // After a failure, only what is missing is printed.
    const current = run?.isFor(order) ? run : new PrintRun(container, order);
    setRun(current);
    // The route is saved before printing starts. Spreading the old route keeps its other fields
    // and replaces the printer alone.
    if (alwaysUse && on.printer) {
      const route = { ...resolver.routeFor(type), printerId: on.printer.id };
      await container.read(printersControllerProvider).setRoute(route);
    }
    return current.print(on.printer);
  }

  return {
    type,
    sizes,
    settings,
    size,
    printer,
    usualLanguage,
    alwaysUse,
    printers: useWatch(printersProvider).filter((one) => takesAny(one, sizes)),
    language: language ?? usualLanguage,
    roll: tickets && rollIn(tickets),
    copies: copies ?? tickets?.copies ?? 1,
    setLanguage,
    setHidesDetail,
    setCopies,
    setAlwaysUse,
    choosePrinter: (next: PrinterProfile | undefined) => setChosen(withPrinter(choice, next, sizes)),
    chooseSize: (next: DocumentSize) => setChosen(withSize(choice, next, resolver, type)),
    print: () => print(),
    // Prints on another printer without storing it as the dialog's choice.
    printOn: (next: PrinterProfile) => print(withPrinter(choice, next, sizes)),
    share: () => shareAsPdf(container, subject, settings, copies ?? 1),
  };
}
