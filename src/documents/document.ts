import type { DocumentType } from '#core/codes/printing.ts';
import type { Language } from '#core/l10n/text.ts';
import type { PrintLabel } from './label.ts';
import type { DocumentSize } from './paper-sizes.ts';

// A document is a list of blocks from top to bottom. It does not depend on printers or fonts: the same blocks can be
// drawn on a roll, on a sheet, or printed as text.

/** From the smallest to the largest. The last three are bold. */
export type DocTextStyle = 'tiny' | 'small' | 'normal' | 'bold' | 'title' | 'huge';

/** `start` is the left side, or the right one in an Arabic document. */
export type DocAlign = 'start' | 'center' | 'end';

/** A paragraph. */
export interface DocText {
  readonly kind: 'text';
  readonly text: string;
  readonly style: DocTextStyle;
  readonly align: DocAlign;
  /** Always written from left to right, for example a reference or a phone number. */
  readonly ltr: boolean;
  /** Drawn in a frame, like a stamp. */
  readonly boxed: boolean;
}

/** A label at the start and its value at the end of the line. */
export interface DocRow {
  readonly kind: 'row';
  readonly label: string;
  readonly value: string;
  readonly style: DocTextStyle;
  readonly valueLtr: boolean;
  /** 0 for a normal row, 1 for a detail of the row above. */
  readonly indent: number;
}

/** A rule across the paper: dashed between sections, solid under a title. */
export interface DocDivider {
  readonly kind: 'divider';
  readonly light: boolean;
}

export interface DocSpacer {
  readonly kind: 'spacer';
  /** In millimetres. */
  readonly height: number;
}

/** A barcode with its text below, and a QR code if there is a link. Sizes are in millimetres. */
export interface DocCode {
  readonly kind: 'code';
  readonly barcodeData: string;
  readonly barcodeHeight: number;
  readonly qrData: string | undefined;
  readonly qrSize: number;
}

export interface DocTable {
  readonly kind: 'table';
  readonly header: readonly string[];
  readonly rows: readonly DocTableRow[];
  /** The widths of the columns, relative to each other. */
  readonly weights: readonly number[];
  /** The indexes of columns with figures, which are aligned at their end. */
  readonly endAligned: readonly number[];
}

export interface DocTableRow {
  /** The last cell extends to the end of the line, so a note can have fewer cells than there are columns. */
  readonly cells: readonly string[];
  /** A detail of the row above. */
  readonly small?: boolean;
  readonly bold?: boolean;
}

/** Space for signatures above each caption, side by side. */
export interface DocSignatures {
  readonly kind: 'signatures';
  readonly captions: readonly string[];
}

/** The unlock pattern of a phone, on a grid of the digits 1 to 9. */
export interface DocPatternGrid {
  readonly kind: 'pattern';
  /** The digits in the order in which the finger moves. */
  readonly digits: readonly number[];
  /** In millimetres. */
  readonly size: number;
}

/** The shop's logo, or a signature. */
export interface DocLogo {
  readonly kind: 'logo';
  /** A PNG or JPEG file. */
  readonly image: Uint8Array<ArrayBuffer>;
  /** In millimetres. The width follows from the picture. */
  readonly height: number;
}

export type DocBlock = (
  | DocText
  | DocRow
  | DocDivider
  | DocSpacer
  | DocCode
  | DocTable
  | DocSignatures
  | DocPatternGrid
  | DocLogo
) & {
  /** Keeps this block on the same page as the next one. */
  readonly staysWithNext?: boolean;
};

/** A document with everything that is needed to lay it out. */
export interface PaperDocument {
  readonly size: DocumentSize;
  /** Landscape format, for tables with many columns. */
  readonly isLying?: boolean;
  /** French for a document in two languages, whose texts already contain the Arabic ones. */
  readonly language: Language;
  readonly bilingual: boolean;
  /** The number of the document, or of what it is about. PDF files are named after it. */
  readonly reference: string;
  readonly blocks: readonly DocBlock[];
  /** The mark on further copies: `DUPLICATA`. Undefined for the first one. */
  readonly duplicateMark: string | undefined;
}

export interface PrintDocument extends PaperDocument {
  readonly type: DocumentType;
}

export interface LabelBatch {
  readonly labels: readonly PrintLabel[];
  /** PDF files are named after it. */
  readonly reference: string;
}

/** The result of a builder. `'labels' in output` tells the two kinds apart. */
export type DocumentOutput = PrintDocument | LabelBatch;

/** Arabic documents are laid out from right to left. Documents in two languages are not. */
export function isRightToLeft({
  language,
  bilingual,
}: Pick<PrintDocument, 'language' | 'bilingual'>): boolean {
  return language === 'ar' && !bilingual;
}
