import type { DocTextStyle } from '#documents/document.ts';
import type { Measure } from '../fonts/font.ts';

/**
 * How blocks are set on one kind of paper. Tickets count in dots of their printer, sheets in points. What is said of the
 * left side holds for the right one in a document that is read from right to left: pages are turned around as a whole.
 */
export interface Sheet {
  /** Between the margins. */
  readonly width: number;
  readonly millimetre: number;
  readonly isRightToLeft: boolean;
  readonly measure: Measure;
  /** Whether what Helvetica can write is set in it, and stays text. */
  readonly hasPdfFonts: boolean;
  readonly fontSize: number;
  readonly scales: Readonly<Record<DocTextStyle, number>>;
  /** As a multiple of the font's size. */
  readonly lineHeight: number;
  /** Below each block. */
  readonly gap: number;
  readonly indent: number;
  readonly frame: { readonly line: number; readonly paddingX: number; readonly paddingY: number };
  readonly divider: {
    readonly height: number;
    readonly line: number;
    readonly dash: number;
    readonly pause: number;
  };
  /** Between a label and its value, and how much of a line the value takes at most. */
  readonly rows: { readonly gap: number; readonly mostValue: number };
  readonly table: {
    readonly before: number;
    readonly after: number;
    readonly paddingY: number;
    readonly headLine: number;
    readonly rowLine: number;
  };
  readonly signatures: {
    readonly room: number;
    readonly line: number;
    readonly gap: number;
    readonly between: number;
  };
  /** The widest that a picture may be. */
  readonly pictureWidth: number;
  readonly codes: {
    /** How wide the thinnest bar of so many modules is. */
    readonly barcodeModule: (modules: number) => number;
    readonly qrModule: (millimetres: number, modules: number) => number;
    readonly captionGap: number;
    readonly qrGap: number;
    readonly areSideBySide: boolean;
  };
}
