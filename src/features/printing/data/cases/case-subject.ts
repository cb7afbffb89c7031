import type { DocumentType } from '#core/codes/printing.ts';
import type { Container } from '#core/providers/index.ts';
import { buildDocument } from '#documents/cases/build-document.ts';
import { type CaseDocumentsData, realPayments } from '#documents/cases/case-documents-data.ts';
import { quoteNumber } from '#documents/cases/quote.ts';
import { printLoggerProvider } from '#printing/log/print-logger.ts';
import { subjectPrintsProvider } from '#printing/log/subject-prints.ts';
import type { PrintSubject } from '../print-subject.ts';
import { workshopCardWithCodes } from './unlock-codes-on-paper.ts';

/** A document of a repair, for its print dialog and for what comes out by itself. Of several payments, the one to print. */
export function caseSubject(
  container: Container,
  data: CaseDocumentsData,
  type: DocumentType,
  paymentId = realPayments(data.payments).at(-1)?.id,
): PrintSubject {
  const logger = container.read(printLoggerProvider);
  const ofPapers = container.read(subjectPrintsProvider);
  const payment = type === 'payment_receipt' ? paymentId : undefined;
  const ownNumber = type === 'quote' ? quoteNumber(data) : payment;
  // A repair counts all papers of a kind as one document. The first one of a new payment or price is no duplicate.
  const isOneOfSeveral =
    type === 'quote' ? data.quoteVersion > 1 : data.payments.length + data.paymentsTakenBack > 1;
  const printCount = ownNumber && isOneOfSeveral ? ofPapers.count(ownNumber) : logger.countOf(data, type);
  return {
    type,
    isDuplicate: type !== 'item_label' && printCount > 0,
    write: (settings) => buildDocument(data, type, { settings, printCount, paymentId: payment }),
    ...(type === 'workshop_card' && {
      writeForPaper: workshopCardWithCodes.bind(undefined, container, data),
    }),
    async handedOut({ settings, tellsSecrets: secretPrinted, ...how }) {
      await Promise.all([
        logger.recordCasePrint(data, { type, settings, size: settings.size, secretPrinted, ...how }),
        ownNumber && ofPapers.add(ownNumber, 1),
      ]);
    },
  };
}
