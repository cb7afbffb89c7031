import type { DocumentType } from '#core/codes/printing.ts';
import type { Text } from '#core/l10n/text.ts';
import type { DocumentOutput } from '#documents/document.ts';
import type { DocumentSize } from '#documents/paper-sizes.ts';
import type { DocumentPrintSettings } from '#documents/print-settings.ts';
import type { PrintChannel } from '#printing/log/pending-prints.ts';

/**
 * Something that can be printed. The same description serves the print dialog and what comes out by itself.
 *
 *     showPrintDialog(container, { type: 'z_report', write: (settings) => zReport(day, settings) });
 */
export interface PrintSubject {
  readonly type: DocumentType;
  /** The sizes on offer, the usual one first; all that this kind of document has, unless told otherwise. */
  readonly sizes?: readonly DocumentSize[];
  /** How many copies can be asked for at once. */
  readonly mostCopies?: number;
  /** It was printed before, and says so. */
  readonly isDuplicate?: boolean;
  /** As it looks with these settings. */
  write(settings: DocumentPrintSettings): DocumentOutput | Promise<DocumentOutput>;
  /** For paper that says more than the screen may show, such as unlock codes. */
  writeForPaper?: ((settings: DocumentPrintSettings) => Promise<Paper>) | undefined;
  /** Where each side keeps a copy of its own, what is printed in place of it. A file is what `write` gives. */
  writeCopies?: ((settings: DocumentPrintSettings) => readonly DocumentOutput[]) | undefined;
  /** Told once some of it is on paper, or was given to somebody as a file. */
  handedOut?(how: HandedOut): unknown;
}

export interface Paper {
  readonly output: DocumentOutput;
  /** Unlock codes stand on it. */
  readonly tellsSecrets?: boolean;
  /** What is missing on it, said once it is out. */
  readonly warning?: Text | undefined;
}

interface HandedOut {
  readonly settings: DocumentPrintSettings;
  readonly channel: PrintChannel;
  /** The name of the printer; none for the system's dialog. */
  readonly printer: string | undefined;
  readonly tellsSecrets: boolean;
}
