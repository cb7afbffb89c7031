import { barcodeModules } from './code-128.ts';

/** A label to stick on something. All lengths are in millimetres, from its top left corner. */
export interface PrintLabel {
  readonly width: number;
  readonly height: number;
  readonly elements: readonly LabelElement[];
}

/** One line of text. If it does not fit, it is shortened, unless `isWhole` is set. */
export interface LabelText {
  readonly kind: 'text';
  readonly text: string;
  /** The part at the end of the text that must never be cut off. */
  readonly end?: string;
  /** The position of the text's left edge, middle or right edge, depending on `anchor`. */
  readonly x: number;
  readonly y: number;
  /** The height of the characters. */
  readonly size: number;
  /** The space that the text may take. */
  readonly width: number;
  readonly bold: boolean;
  readonly anchor: 'left' | 'center' | 'right';
  /** Prices and numbers must not be shortened. They are printed smaller instead. */
  readonly isWhole?: boolean;
}

/** The largest width of a character in a price or number, relative to its height. */
const LETTER = 0.62;

/**
 * The largest size at which a text that must not be shortened should fit. An estimate, because the font is not known
 * here.
 */
export function fittingSize({ text, size, width, isWhole }: LabelText): number {
  return isWhole ? Math.min(size, width / (LETTER * text.length)) : size;
}

/** A barcode in the middle of its space, with bars as wide as the space and the printer allow. */
export interface LabelBarcode {
  readonly kind: 'barcode';
  readonly data: string;
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** Whether a code can be a barcode of this width, in millimetres, on the coarsest printers. They have 8 dots a millimetre. */
export function hasRoomForBars(code: string, width: number): boolean {
  const modules = barcodeModules(code).length;
  return modules > 0 && modules <= width * 8;
}

export interface LabelQr {
  readonly kind: 'qr';
  readonly data: string;
  readonly x: number;
  readonly y: number;
  /** The side of the square that is available for it. */
  readonly size: number;
}

export type LabelElement = LabelText | LabelBarcode | LabelQr;

/** A code that is too long for a barcode on a small label becomes a QR code in the same place. */
export function readable(element: LabelElement): LabelElement {
  if (element.kind !== 'barcode' || hasRoomForBars(element.data, element.width)) return element;
  const { data, x, y, width, height } = element;
  const size = Math.min(width, height);
  return { kind: 'qr', data, x: x + (width - size) / 2, y, size };
}
