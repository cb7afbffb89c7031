import { deliverFileProvider } from '#core/device/capabilities.ts';
import { screenTextProvider } from '#core/l10n/language.ts';
import type { Container } from '#core/providers/index.ts';
import type { DocumentPrintSettings } from '#documents/print-settings.ts';
import { type PrintOutcome, paperOf } from './print-run.ts';
import type { PrintSubject } from './print-subject.ts';

/** Gives the user a document as a PDF file, to send or to keep. */
export async function shareAsPdf(
  container: Container,
  subject: PrintSubject,
  settings: DocumentPrintSettings,
): Promise<PrintOutcome> {
  const { pdfFileName, printablePdf } = await import('#printing/pdf/printable-pdf.ts');
  const { output, tellsSecrets = false, warning } = await paperOf(subject, settings);
  const file = new File([await printablePdf(output)], pdfFileName(output.reference), {
    type: 'application/pdf',
  });
  if (!(await container.read(deliverFileProvider)(file))) return { isOut: false };
  void subject.handedOut?.({ settings, channel: 'pdf_download', printer: undefined, tellsSecrets });
  return { isOut: true, message: warning && container.read(screenTextProvider)(warning) };
}
