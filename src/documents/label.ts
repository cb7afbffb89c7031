/** A label as it is stuck on something. All lengths are millimetres from its top left corner. */
export interface PrintLabel {
  readonly width: number;
  readonly height: number;
  readonly elements: readonly LabelElement[];
}

/** One line. What does not fit into its room is cut, unless it has to be whole. */
export interface LabelText {
  readonly kind: 'text';
  readonly text: string;
  /** What stays at the end of the text when it is cut. */
  readonly end?: string;
  /** The left edge of the text, its middle or its right edge, as the anchor says. */
  readonly x: number;
  readonly y: number;
  /** The height of the characters. */
  readonly size: number;
  /** The room that the text may take. */
  readonly width: number;
  readonly bold: boolean;
  readonly anchor: 'left' | 'center' | 'right';
  /** A price or a number means something else without its end: it is set smaller instead. */
  readonly isWhole?: boolean;
}

/** How wide a letter of a price or a number is, at most, as a part of its height. */
const LETTER = 0.62;

/** The height of the characters that leaves room for all that has to be whole, as far as that can be told without a font. */
export function fittingSize({ text, size, width, isWhole }: LabelText): number {
  return isWhole ? Math.min(size, width / (LETTER * text.length)) : size;
}

/** Bars in the middle of their room, each as wide as the room and the printer's dots allow. */
export interface LabelBarcode {
  readonly kind: 'barcode';
  readonly data: string;
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

export interface LabelQr {
  readonly kind: 'qr';
  readonly data: string;
  readonly x: number;
  readonly y: number;
  /** The side of the square that it has to fit into. */
  readonly size: number;
}

export type LabelElement = LabelText | LabelBarcode | LabelQr;
