import type { DocumentType } from '#core/codes/printing.ts';
import type { DocBlock, DocumentOutput } from '../document.ts';
import type { CaseDocument } from '../document-kinds.ts';
import { type DocumentPage, printDocument } from '../print-document.ts';
import type { DocumentPrintSettings } from '../print-settings.ts';
import type { CaseDocumentsData } from './case-documents-data.ts';
import { currentCycleOf, referenceIn } from './cycles.ts';
import { intakeReceipt } from './intake-receipt.ts';
import { invoice } from './invoice.ts';
import { itemLabels } from './item-labels.ts';
import { paymentReceipt, paymentToPrint } from './payment-receipt.ts';
import { quote, quoteNumber } from './quote.ts';
import { billedVisits, visitsOf } from './visits.ts';
import { warrantyCard } from './warranty-card.ts';
import { type DeviceSecrets, workshopCard } from './workshop-card.ts';

interface Options {
  /** To print in another size than usual: `{ ...settings, size: 'a4' }`. */
  readonly settings: DocumentPrintSettings;
  /** How often it was printed before: `printLogger.countOf(data, type)`. */
  readonly printCount: number;
  /** The payment for a receipt. By default, the last one. */
  readonly paymentId?: string | undefined;
  /** The cycle for an invoice. By default, the last one that cost something. */
  readonly cycle?: number | undefined;
  /** The unlock codes to print on a workshop card. */
  readonly secrets?: DeviceSecrets;
}

type Write = () => DocumentOutput;

/**
 * Writes one of the documents of a repair.
 *
 *     const data = await loadCaseDocumentsForPrint(container, caseId);
 *     if (data) buildDocument(data, 'invoice', { settings, printCount });
 */
export function buildDocument(
  data: CaseDocumentsData,
  type: DocumentType,
  { settings, printCount, paymentId, cycle, secrets = new Map() }: Options,
): DocumentOutput {
  const print = (reference: string, write: (page: DocumentPage) => DocBlock[]) =>
    printDocument(type, reference, { settings, zone: data.zone, printCount }, write);
  const reference = referenceIn(currentCycleOf(data), data);
  const documents: Readonly<Record<CaseDocument, Write> & Partial<Record<DocumentType, Write>>> = {
    item_label: () => itemLabels(data, settings),
    intake_receipt: () => print(reference, (page) => intakeReceipt(data, page)),
    workshop_card: () => print(reference, (page) => workshopCard(data, page, secrets)),
    quote: () => print(quoteNumber(data), (page) => quote(data, page)),
    invoice() {
      const billed = billedVisits(data);
      const visit = billed.find(({ cycle: { number } }) => number === cycle) ?? billed.at(-1);
      if (!visit) throw new Error('A repair that cost nothing has no invoice');
      const number = visit.invoiceNumber ?? referenceIn(visit.cycle, data);
      return print(number, (page) => invoice(data, page, visit, 'invoice'));
    },
    delivery_note: () =>
      print(reference, (page) => invoice(data, page, visitsOf(data).at(-1)!, 'delivery_note')),
    payment_receipt() {
      const payment = paymentToPrint(data, paymentId);
      return print(payment.number, (page) => paymentReceipt(data, page, payment));
    },
    warranty_card: () => print(reference, (page) => warrantyCard(data, page)),
  };
  const write = documents[type];
  if (!write) throw new Error(`A repair has no document of the kind ${type}`);
  return write();
}
