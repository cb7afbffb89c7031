import type { DocTextStyle } from '#documents/document.ts';
import type { Measure } from '../fonts/font.ts';

/**
 * How blocks are laid out on one kind of paper. Lengths are in dots of the printer for tickets, and in points for
 * sheets. Documents that run from right to left are laid out the same way, and mirrored at the end.
 */
export interface Sheet {
  /** The width between the margins. */
  readonly width: number;
  readonly millimetre: number;
  readonly isRightToLeft: boolean;
  readonly measure: Measure;
  /** Whether text is set in Helvetica where possible, so that it stays text in the PDF. */
  readonly hasPdfFonts: boolean;
  readonly fontSize: number;
  readonly scales: Readonly<Record<DocTextStyle, number>>;
  /** Relative to the font size. */
  readonly lineHeight: number;
  /** The space below each block. */
  readonly gap: number;
  readonly indent: number;
  readonly frame: { readonly line: number; readonly paddingX: number; readonly paddingY: number };
  readonly divider: {
    readonly height: number;
    readonly line: number;
    readonly dash: number;
    readonly pause: number;
  };
  /** The gap between a label and its value, and the largest part of the line that a value may take. */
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
  readonly pictureWidth: number;
  readonly codes: {
    /** The width of a barcode's thinnest bar, for a code with so many modules. */
    readonly barcodeModule: (modules: number) => number;
    readonly qrModule: (millimetres: number, modules: number) => number;
    /** The size of the printer's dots, if the unit is another one and codes must stand on whole dots. */
    readonly dot?: number | undefined;
    readonly captionGap: number;
    readonly qrGap: number;
    readonly areSideBySide: boolean;
  };
}
