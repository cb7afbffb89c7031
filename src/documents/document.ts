import type { DocumentType } from '#core/codes/printing.ts';
import type { Language } from '#core/l10n/text.ts';
import type { PrintLabel } from './label.ts';
import type { DocumentSize } from './paper-sizes.ts';

// A document is a list of blocks from top to bottom. It knows neither printers nor fonts: printing draws the same
// blocks on a roll, on a sheet or as text.

/** From the smallest to the largest; the last three are bold. */
export type DocTextStyle = 'tiny' | 'small' | 'normal' | 'bold' | 'title' | 'huge';

/** The start is the left side, and the right one in an Arabic document. */
export type DocAlign = 'start' | 'center' | 'end';

/** A paragraph. */
export interface DocText {
  readonly kind: 'text';
  readonly text: string;
  readonly style: DocTextStyle;
  readonly align: DocAlign;
  /** Read from left to right in Arabic documents too: a reference, a phone number. */
  readonly ltr: boolean;
  /** In a frame, like a stamp. */
  readonly boxed: boolean;
}

/** A label at the start and its value at the end of the line. */
export interface DocRow {
  readonly kind: 'row';
  readonly label: string;
  readonly value: string;
  readonly style: DocTextStyle;
  readonly valueLtr: boolean;
  /** 1 for a detail under the row before, 0 for a row of its own. */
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

/** A barcode with its text, and a QR code where there is something to open. Sizes are in millimetres. */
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
  /** How wide each column is, compared with the others. */
  readonly weights: readonly number[];
  /** The columns of figures: they end where the column ends. */
  readonly endAligned: readonly number[];
}

export interface DocTableRow {
  /** The last one takes what is left of the line: a note needs no more cells than those before it. */
  readonly cells: readonly string[];
  /** A detail of the row before. */
  readonly small?: boolean;
  readonly bold?: boolean;
}

/** Room to sign above each caption, side by side. */
export interface DocSignatures {
  readonly kind: 'signatures';
  readonly captions: readonly string[];
}

/** The pattern that unlocks a phone, on the grid of the digits 1 to 9. */
export interface DocPatternGrid {
  readonly kind: 'pattern';
  /** In the order of the finger. */
  readonly digits: readonly number[];
  /** In millimetres. */
  readonly size: number;
}

/** The shop's logo, or a signature. */
export interface DocLogo {
  readonly kind: 'logo';
  /** A PNG or JPEG file. */
  readonly image: Uint8Array<ArrayBuffer>;
  /** In millimetres; the width follows. */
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
  /** It says little without the next one: both stand on one page. */
  readonly staysWithNext?: boolean;
};

/** What is set on paper. */
export interface PaperDocument {
  readonly size: DocumentSize;
  /** A page that is wider than high, for a table of many columns. */
  readonly isLying?: boolean;
  /** French for a bilingual document, whose texts carry their Arabic form. */
  readonly language: Language;
  readonly bilingual: boolean;
  /** The document's number, or that of what it is about. PDF files are named after it. */
  readonly reference: string;
  readonly blocks: readonly DocBlock[];
  /** What a second copy is marked with: `DUPLICATA`. */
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

/** What a builder makes. `'labels' in output` tells the two apart. */
export type DocumentOutput = PrintDocument | LabelBatch;

/** An Arabic document is read from right to left, a bilingual one like French. */
export function isRightToLeft({
  language,
  bilingual,
}: Pick<PrintDocument, 'language' | 'bilingual'>): boolean {
  return language === 'ar' && !bilingual;
}
