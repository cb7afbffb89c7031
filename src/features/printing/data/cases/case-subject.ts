import type { DocumentType } from '#core/codes/printing.ts';
import type { Container } from '#core/providers/index.ts';
import { buildDocument } from '#documents/cases/build-document.ts';
import type { CaseDocumentsData } from '#documents/cases/case-documents-data.ts';
import { printLoggerProvider } from '#printing/log/print-logger.ts';
import type { PrintSubject } from '../print-subject.ts';

/** A document of a repair, for its print dialog and for what comes out by itself. Of several payments, the one to print. */
export function caseSubject(
  container: Container,
  data: CaseDocumentsData,
  type: DocumentType,
  paymentId?: string,
): PrintSubject {
  const logger = container.read(printLoggerProvider);
  const printCount = logger.countOf(data, type);
  return {
    type,
    isDuplicate: type !== 'item_label' && printCount > 0,
    write: (settings) => buildDocument(data, type, { settings, printCount, paymentId }),
    handedOut({ settings, tellsSecrets: secretPrinted, ...how }) {
      return logger.recordCasePrint(data, { type, settings, size: settings.size, secretPrinted, ...how });
    },
  };
}
