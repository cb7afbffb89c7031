import type { DocumentType } from '#core/codes/printing.ts';
import type { Text } from '#core/l10n/text.ts';
import type { DocumentOutput } from '#documents/document.ts';
import type { DocumentSize } from '#documents/paper-sizes.ts';
import type { DocumentPrintSettings } from '#documents/print-settings.ts';
import type { PrintChannel } from '#printing/log/pending-prints.ts';

/**
 * A document to print, for the print dialog as well as for automatic prints.
 *
 *     showPrintDialog(container, { type: 'z_report', write: (settings) => zReport(day, settings) });
 */
export interface PrintSubject {
  readonly type: DocumentType;
  /** What the dialog says, if the kind of document is not enough. */
  readonly title?: string;
  readonly duplicateNote?: Text;
  /** The sizes to choose from, the usual one first. By default, all sizes of this document. */
  readonly sizes?: readonly DocumentSize[];
  readonly mostCopies?: number;
  /** Whether it is marked as a duplicate. */
  readonly isDuplicate?: boolean;
  write(settings: DocumentPrintSettings): DocumentOutput | Promise<DocumentOutput>;
  /** Set if the printed document contains more than the screen may show, such as unlock codes. */
  writeForPaper?: ((settings: DocumentPrintSettings) => Promise<Paper>) | undefined;
  /**
   * Set if each party gets its own copy. These are printed instead of the result of `write`, which is still used for
   * files.
   */
  writeCopies?: ((settings: DocumentPrintSettings) => readonly DocumentOutput[]) | undefined;
  /** Called when the document was printed at least once, or saved as a file. */
  handedOut?(how: HandedOut): unknown;
}

export interface Paper {
  readonly output: DocumentOutput;
  /** Whether it contains unlock codes. */
  readonly tellsSecrets?: boolean;
  /** A message about something missing on it, shown after printing. */
  readonly warning?: Text | undefined;
}

interface HandedOut {
  readonly settings: DocumentPrintSettings;
  readonly channel: PrintChannel;
  /** The name of the printer. Undefined for the system's dialog. */
  readonly printer: string | undefined;
  readonly tellsSecrets: boolean;
}
