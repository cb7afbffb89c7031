import type { DocumentType } from '#core/codes/printing.ts';
import type { Zone } from '#core/time/zone.ts';
import type { DocBlock, PrintDocument } from './document.ts';
import { type DocumentTexts, documentTexts } from './document-texts.ts';
import { paperSizes } from './paper-sizes.ts';
import type { DocumentPrintSettings } from './print-settings.ts';
import { duplicateMarkText } from './shared-blocks.ts';

export interface PrintOptions {
  /** To print in another size than usual: `{ ...settings, size: 'a4' }`. */
  readonly settings: DocumentPrintSettings;
  /** The shop's time zone. */
  readonly zone: Zone;
  /** How often the document was printed before. */
  readonly printCount?: number;
}

/** Everything a builder needs to write a document. */
export interface DocumentPage {
  readonly t: DocumentTexts;
  readonly settings: DocumentPrintSettings;
  /** Sheets have space for tables and signatures. Rolls do not. */
  readonly isSheet: boolean;
  readonly isDuplicate: boolean;
  /** Whether the shop's settings show this field on the document. */
  shows(field: string): boolean;
}

/**
 * Creates a document in the shop's language and for its paper.
 *
 *     printDocument('sale_receipt', sale.number, { settings, zone, printCount }, (page) => saleReceipt(sale, page))
 */
export function printDocument(
  type: DocumentType,
  reference: string,
  { settings, zone, printCount = 0 }: PrintOptions,
  write: (page: DocumentPage) => readonly DocBlock[],
): PrintDocument {
  const { size, language, bilingual } = settings;
  const t = documentTexts({ ...settings, zone });
  const isDuplicate = printCount > 0;
  const blocks = write({
    t,
    settings,
    isSheet: paperSizes[size].layout === 'page',
    isDuplicate,
    shows: (field) => !settings.hiddenFields.has(field),
  });
  return {
    type,
    size,
    language,
    bilingual,
    reference,
    blocks,
    duplicateMark: duplicateMarkText(t, isDuplicate),
  };
}
