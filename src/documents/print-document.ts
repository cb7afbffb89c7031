import type { DocumentType } from '#core/codes/printing.ts';
import type { Zone } from '#core/time/zone.ts';
import type { DocBlock, PrintDocument } from './document.ts';
import { type DocumentTexts, documentTexts } from './document-texts.ts';
import { paperSizes } from './paper-sizes.ts';
import type { DocumentPrintSettings } from './print-settings.ts';
import { duplicateMarkText } from './shared-blocks.ts';

export interface PrintOptions {
  /** With the size that is wanted this time: `{ ...settings, size: 'a4' }`. */
  readonly settings: DocumentPrintSettings;
  /** The shop's. */
  readonly zone: Zone;
  /** How often it was printed before. */
  readonly printCount?: number;
}

/** What a builder writes a document with. */
export interface DocumentPage {
  readonly t: DocumentTexts;
  readonly settings: DocumentPrintSettings;
  /** There is room for tables and for signatures, unlike on a roll. */
  readonly isSheet: boolean;
  readonly isDuplicate: boolean;
  /** Whether the shop wants that field on this kind of document. */
  shows(field: string): boolean;
}

/**
 * Writes a document in the shop's language, on its paper.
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
