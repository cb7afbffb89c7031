import { type DocumentType, documentTypes } from '#core/codes/printing.ts';
import { deliverFileProvider } from '#core/device/capabilities.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Language } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import type { DocumentPrintSettings } from '#documents/print-settings.ts';
import { type PrintOutcome, paperOf } from './print-run.ts';
import type { PrintSubject } from './print-subject.ts';

/** The name of a document in characters that are safe in file names. */
function plainName(type: DocumentType, language: Language): string {
  const name = documentTypes.labels[type][language === 'en' ? 'en' : 'fr'];
  return name.normalize('NFD').replace(/\p{M}/gu, '');
}

/**
 * Shares or saves a document as a PDF file. It has `copies` of each label: a file of labels is printed as it is. Other papers
 * are there once.
 */
export async function shareAsPdf(
  container: Container,
  subject: PrintSubject,
  settings: DocumentPrintSettings,
  copies: number,
): Promise<PrintOutcome> {
  const { pdfFileName, printablePdf } = await import('#printing/pdf/printable-pdf.ts');
  const { output, tellsSecrets = false, warning } = await paperOf(subject, settings);
  const name = pdfFileName(`${plainName(subject.type, settings.language)} ${output.reference}`);
  const bytes = await printablePdf(output, 'labels' in output ? copies : 1);
  const file = new File([bytes], name, { type: 'application/pdf' });
  if (!(await container.read(deliverFileProvider)(file))) return { isOut: false };
  void subject.handedOut?.({ settings, channel: 'pdf_download', printer: undefined, tellsSecrets });
  return { isOut: true, message: warning && container.read(screenTextProvider)(warning) };
}
