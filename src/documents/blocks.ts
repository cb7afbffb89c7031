import type {
  DocBlock,
  DocCode,
  DocDivider,
  DocLogo,
  DocPatternGrid,
  DocRow,
  DocSignatures,
  DocSpacer,
  DocTable,
  DocText,
} from './document.ts';

// The functions with which builders write documents.

type Options<Block, Given extends keyof Block> = Partial<Omit<Block, 'kind' | Given>>;

export function docText(text: string, options: Options<DocText, 'text'> = {}): DocText {
  return { kind: 'text', text, style: 'normal', align: 'start', ltr: false, boxed: false, ...options };
}

export function docRow(
  label: string,
  value: string,
  options: Options<DocRow, 'label' | 'value'> = {},
): DocRow {
  return { kind: 'row', label, value, style: 'normal', valueLtr: false, indent: 0, ...options };
}

/** A row with an amount, a date or a number as its value, which is written from left to right in every language. */
export function docFigure(
  label: string,
  value: string,
  options: Options<DocRow, 'label' | 'value'> = {},
): DocRow {
  return docRow(label, value, { valueLtr: true, ...options });
}

/** A dashed rule, or a solid one if `light` is false. */
export function docDivider({ light = true } = {}): DocDivider {
  return { kind: 'divider', light };
}

export function docSpacer(height: number): DocSpacer {
  return { kind: 'spacer', height };
}

export function docCode(barcodeData: string, options: Options<DocCode, 'barcodeData'> = {}): DocCode {
  return {
    kind: 'code',
    barcodeData,
    barcodeHeight: 10,
    qrData: undefined,
    qrSize: 20,
    ...options,
  };
}

/** `docTable({ header: ['Désignation', 'Total'], weights: [3, 1], endAligned: [1], rows: [{ cells: ['Écran', '900 DA'] }] })` */
export function docTable(table: Omit<DocTable, 'kind'>): DocTable {
  return { kind: 'table', ...table };
}

export function docSignatures(captions: readonly string[]): DocSignatures {
  return { kind: 'signatures', captions };
}

export function docPatternGrid(digits: readonly number[], size = 22): DocPatternGrid {
  return { kind: 'pattern', digits, size };
}

export function docLogo(image: Uint8Array<ArrayBuffer>, height = 14): DocLogo {
  return { kind: 'logo', image, height };
}

/** Joins blocks in order, and leaves out missing ones: `docBlocks(title, note && docText(note))`. */
export function docBlocks(
  ...parts: readonly (DocBlock | readonly DocBlock[] | false | '' | null | undefined)[]
): DocBlock[] {
  return parts.flatMap((part) => part || []);
}

/** Puts several sections, such as devices, below each other with some space between them. Each stays on one page. */
export function docApart(things: readonly (readonly DocBlock[])[]): DocBlock[] {
  return things.flatMap((blocks, index) => [
    ...(index > 0 ? [docSpacer(1)] : []),
    ...blocks.slice(0, -1).map((block) => ({ ...block, staysWithNext: true })),
    ...blocks.slice(-1),
  ]);
}
