import { expect, it } from 'vitest';
import type { DocumentType } from '#core/codes/printing.ts';
import { mayOpenProvider } from '#core/navigation/may-open.ts';
import { Container, override } from '#core/providers/index.ts';
import { snackProvider } from '#core/ui/feedback/snack.ts';
import type { AutoPrintTrigger } from '#documents/document-kinds.ts';
import type { PrintRoute } from '#printing/printers/print-routes.ts';
import { PrinterResolver } from '#printing/printers/printer-resolver.ts';
import { printerResolverProvider } from '#printing/printers/printers-controller.ts';
import { somePrinter } from '#printing/printers/some-printer.ts';
import { printDispatcherProvider } from '#printing/send/dispatcher-provider.ts';
import { PrintDispatcher } from '#printing/send/print-dispatcher.ts';
import { printAutomatically } from './print-automatically.ts';

const labels = somePrinter({ id: 'labels', role: 'label', language: 'tspl' });
const receipts = somePrinter({ id: 'receipts' });

const asked = (type: DocumentType, autoPrint: boolean): PrintRoute => ({
  type,
  autoPrint,
  printerId: undefined,
});

interface Situation {
  name: string;
  trigger: AutoPrintTrigger;
  printers?: readonly (typeof labels)[];
  routes?: readonly PrintRoute[];
  /** The documents that cannot be written. */
  broken?: DocumentType;
  /** Whether the member may open the settings. */
  maySetUp?: boolean;
  /**
   * The types expected to come out, in the order in which they are first noted.
   */
  printed: readonly string[];
  /**
   * Left out where no snack may appear: the check then expects `undefined`.
   */
  told?: string;
  /** The button that is offered with it. */
  leadsTo?: string;
}

it.each<Situation>([
  {
    name: 'labels after an intake',
    trigger: 'intake',
    printers: [labels, receipts],
    printed: ['item_label'],
  },
  { name: 'nothing where there is no printer and nobody asked for it', trigger: 'intake', printed: [] },
  {
    name: 'no labels where they were switched off',
    trigger: 'intake',
    printers: [labels],
    routes: [asked('item_label', false)],
    printed: [],
  },
  {
    name: 'what was asked for, or says which printer is missing',
    trigger: 'intake',
    printers: [labels],
    routes: [asked('intake_receipt', true)],
    printed: ['item_label'],
    told: 'Aucune imprimante «\u00a0Reçus\u00a0» sur cet appareil.',
    leadsTo: 'auto-print-set-up',
  },
  {
    name: 'nothing without a printer, and says who can add one to a member who may not',
    trigger: 'intake',
    routes: [asked('intake_receipt', true)],
    maySetUp: false,
    printed: [],
    told: "Aucune imprimante «\u00a0Reçus\u00a0» sur cet appareil. Un membre qui gère les paramètres de l'atelier peut en ajouter une.",
  },
  {
    name: 'sheets in the dialog of the system, also after one that could not be written',
    trigger: 'handover',
    routes: [asked('invoice', true), asked('delivery_note', true)],
    broken: 'invoice',
    printed: ['delivery_note'],
    told: 'Impression automatique impossible\u00a0: Facture',
    leadsTo: 'auto-print-retry',
  },
])('prints $name', async (situation) => {
  const { trigger, printers = [], routes = [], broken, maySetUp = true, printed, told, leadsTo } = situation;
  const out: string[] = [];
  // Returns true because its result is also that of `systemDialog` and `handedOut`.
  const note = async (reference: string) => {
    out.push(reference);
    return true;
  };
  // `send` drops the bytes, so a document for a label printer shows up in `out` only through
  // `handedOut`.
  const dispatcher = new PrintDispatcher({ send: async () => {} } as never, {
    ticket: async () => new Uint8Array(),
    labels: async () => [new Uint8Array()],
    systemDialog: ([printable]) => note(printable!.output.reference),
  });
  const container = new Container([
    override(printerResolverProvider, () => new PrinterResolver(printers, routes)),
    override(printDispatcherProvider, () => dispatcher),
    override(mayOpenProvider, () => () => maySetUp),
  ]);
  // Awaited here, unlike in the app, so that `out` and the snack are complete before they are
  // checked.
  await printAutomatically(container, trigger, async (type) => ({
    type,
    write() {
      // Fails inside `write`, when `subjectOf` has already returned the subject. The run therefore
      // exists, and the message can offer to try again.
      if (type === broken) throw new Error('cannot be written');
      return { reference: type, labels: [] };
    },
    handedOut: () => note(type),
  }));
  // A document can be noted by both `systemDialog` and `handedOut`, under the same name. The set
  // keeps the first of them, so `['invoice', 'invoice']` counts as `['invoice']`.
  expect([...new Set(out)]).toEqual(printed);
  const snack = container.read(snackProvider);
  expect(snack?.message).toBe(told);
  expect(snack?.action?.testId).toBe(leadsTo);
});
