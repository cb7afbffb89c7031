/** A label as it is stuck on something. All lengths are millimetres from its top left corner. */
export interface PrintLabel {
  readonly width: number;
  readonly height: number;
  readonly elements: readonly LabelElement[];
}

/** One line. What does not fit into its room is cut. */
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
