import { firstStrongDirection } from '#core/l10n/direction.ts';
import type { DocAlign, DocTextStyle } from '#documents/document.ts';
import type { Font } from '../fonts/font.ts';
import { fitsStandardPdfFonts } from '../fonts/pdf-fonts.ts';
import { breakLines } from './break-lines.ts';
import type { Sheet } from './sheet.ts';
import type { Strip } from './strip.ts';

interface Placing {
  width?: number;
  align?: DocAlign;
  /** Read from left to right, whatever it says. */
  ltr?: boolean;
}

/** Sets a text in lines, one strip each, that are as wide as the sheet unless told otherwise. */
export function setText(
  text: string,
  style: DocTextStyle,
  sheet: Sheet,
  { width = sheet.width, align = 'start', ltr = false }: Placing = {},
): Strip[] {
  const isPdfText = sheet.hasPdfFonts && fitsStandardPdfFonts(text.replace(/\r?\n/g, ' '));
  const font: Font = {
    family: isPdfText ? 'helvetica' : 'app',
    size: sheet.fontSize * sheet.scales[style],
    isBold: style === 'bold' || style === 'title' || style === 'huge',
  };
  const direction = firstStrongDirection(text) ?? (sheet.isRightToLeft ? 'rtl' : 'ltr');
  const isRightToLeft = !isPdfText && !ltr && direction === 'rtl';
  const height = sheet.lineHeight * font.size;
  return breakLines(text, width, (line) => sheet.measure(line, font)).map((line) => {
    if (!line.trim()) return { height, marks: [] };
    const taken = sheet.measure(line, font);
    const x = (width - taken) * shareBefore[align];
    const y = baseline(height, font);
    return { height, marks: [{ kind: 'text', text: line, x, y, width: taken, font, isRightToLeft }] };
  });
}

const shareBefore = { start: 0, center: 0.5, end: 1 } as const;

/** Where letters stand in a line, so that accents on capitals and the tails of Arabic letters both have room. */
export function baseline(lineHeight: number, font: Font): number {
  return lineHeight / 2 + 0.32 * font.size;
}

/** The width of the longest line. */
export function widthOf(lines: readonly Strip[]): number {
  return Math.max(0, ...lines.flatMap(({ marks }) => marks.map((mark) => mark.width)));
}
