import type { DocumentType } from '#core/codes/printing.ts';
import type { Container } from '#core/providers/index.ts';
import { buildDocument } from '#documents/cases/build-document.ts';
import { receiptedPayments } from '#documents/cases/case-documents-data.ts';
import { referenceIn } from '#documents/cases/cycles.ts';
import { quoteNumber } from '#documents/cases/quote.ts';
import { billedVisits } from '#documents/cases/visits.ts';
import { printLoggerProvider } from '#printing/log/print-logger.ts';
import type { PrintSubject } from '../print-subject.ts';
import type { PrintedCase } from './printed-case.ts';
import { workshopCardWithCodes } from './unlock-codes-on-paper.ts';

interface Wanted {
  /** The payment for a receipt. By default, the last one. */
  readonly paymentId?: string | undefined;
  /** The number of the cycle for an invoice. By default, the last one. */
  readonly cycle?: number | undefined;
}

/** A document of a repair, for the print dialog and for automatic prints. */
export function caseSubject(
  container: Container,
  data: PrintedCase,
  type: DocumentType,
  { paymentId = receiptedPayments(data.payments).at(-1)?.id, cycle }: Wanted = {},
): PrintSubject {
  const logger = container.read(printLoggerProvider);
  const wanted = { cycle, paymentId: type === 'payment_receipt' ? paymentId : undefined };
  const { own, isOneOfSeveral, wasHandedOut } = paperOf(data, type, wanted);
  const counted = own && isOneOfSeveral ? data.prints.count(own) : logger.countOf(data, type);
  const printCount = wasHandedOut ? Math.max(1, counted) : counted;
  return {
    type,
    isDuplicate: type !== 'item_label' && printCount > 0,
    write: (settings) => buildDocument(data, type, { settings, printCount, ...wanted }),
    ...(type === 'workshop_card' && {
      writeForPaper: workshopCardWithCodes.bind(undefined, container, data),
    }),
    async handedOut({ settings, tellsSecrets: secretPrinted, ...how }) {
      await Promise.all([
        logger.recordCasePrint(data, { type, settings, size: settings.size, secretPrinted, ...how }),
        own && data.prints.add(own),
      ]);
    },
  };
}

interface OwnPaper {
  /** Identifies this particular document, to count its prints on this device. */
  readonly own?: string | null | undefined;
  readonly isOneOfSeveral?: boolean;
  /** Whether it is the invoice of an earlier visit, which the customer already has. */
  readonly wasHandedOut?: boolean;
}

/**
 * Repairs only count prints by kind of document. This tells documents of the same kind apart, so that the receipt for a
 * new payment, for example, is not marked as a duplicate.
 */
function paperOf(data: PrintedCase, type: DocumentType, { paymentId, cycle }: Wanted): OwnPaper {
  if (type === 'quote') return { own: quoteNumber(data), isOneOfSeveral: data.quoteVersion > 1 };
  if (type === 'payment_receipt') {
    const paid = data.payments.filter((payment) => payment.type !== 'reversal');
    return { own: paymentId, isOneOfSeveral: paid.length + data.deletedPayments > 1 };
  }
  if (type !== 'invoice') return {};
  const invoices = billedVisits(data);
  const last = invoices.at(-1);
  const visit = invoices.find((one) => one.cycle.number === cycle) ?? last;
  if (!visit) return {};
  const reference = referenceIn(visit.cycle, data);
  const isOneOfSeveral = invoices.length > 1 || data.prints.count(reference) > 0;
  // Without a connection, customers leave with a pro forma. The invoice that follows is no copy of it.
  const proForma = isOneOfSeveral || visit.cycle.closedAt !== null ? reference : undefined;
  return { own: visit.invoiceNumber ?? proForma, isOneOfSeveral, wasHandedOut: visit !== last };
}
