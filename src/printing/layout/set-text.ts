import { sumOf } from '#core/data/group-by.ts';
import { arabicLetters, firstStrongDirection } from '#core/l10n/direction.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import type { DocAlign, DocTextStyle } from '#documents/document.ts';
import { fitsStandardPdfFonts } from '../fonts/pdf-fonts.ts';
import { breakLines } from './break-lines.ts';
import type { TextRun } from './marks.ts';
import type { Sheet } from './sheet.ts';
import type { Strip } from './strip.ts';

interface Placing {
  width?: number;
  align?: DocAlign;
  /** Always from left to right, even if the text is Arabic. */
  ltr?: boolean;
}

/** Breaks a text into lines, and returns a strip for each. By default, they are as wide as the sheet. */
export function setText(
  text: string,
  style: DocTextStyle,
  sheet: Sheet,
  { width = sheet.width, align = 'start', ltr = false }: Placing = {},
): Strip[] {
  const size = sheet.fontSize * sheet.scales[style];
  const isBold = style === 'bold' || style === 'title' || style === 'huge';
  const direction = firstStrongDirection(text) ?? (sheet.isRightToLeft ? 'rtl' : 'ltr');
  const isRightToLeft = !ltr && direction === 'rtl';
  // The narrow space between thousands is hard to see on paper, so it is replaced by a wider one.
  const runsOf = (line: string) =>
    setRuns(line.replaceAll('\u202f', '\u00a0'), { size, isBold }, isRightToLeft, sheet);
  const height = sheet.lineHeight * size;
  return breakLines(text, width, (line) => widthOfRuns(runsOf(line))).map((line) => {
    if (!withoutMarks(line).trim()) return { height, marks: [] };
    const runs = runsOf(line);
    const taken = widthOfRuns(runs);
    const x = (width - taken) * shareBefore[align];
    return { height, marks: [{ kind: 'text', runs, x, y: baseline(height, size), width: taken }] };
  });
}

const shareBefore = { start: 0, center: 0.5, end: 1 } as const;

const latin = 'A-Za-z\u00c0-\u024f';
const marks = '\u2066-\u2069';
/** Text that direction marks keep together and that begins with Arabic. It can contain other such pieces. */
const arabicPiece = `\u2068[^${latin}${marks}]*[${arabicLetters}](?:[^${marks}]|[\u2066\u2068][^${marks}]*\u2069)*\u2069`;
/** Arabic words in a line that runs from left to right, including figures between and after them. */
const arabicWords = `[${arabicLetters}](?:[^${latin}${marks}]*[\\d${arabicLetters}])?`;
const arabicRun = new RegExp(`(${arabicPiece}|${arabicWords})`);

/** Splits a line by font. In a PDF, French and English words stay text, even next to Arabic ones. */
function setRuns(
  line: string,
  { size, isBold }: { size: number; isBold: boolean },
  isRightToLeft: boolean,
  { measure, hasPdfFonts }: Sheet,
): TextRun[] {
  const parts = hasPdfFonts && !isRightToLeft ? line.split(arabicRun).filter(withoutMarks) : [line];
  return parts.map((text) => {
    const isPdfText = hasPdfFonts && fitsStandardPdfFonts(text);
    const font = { family: isPdfText ? 'helvetica' : 'app', size, isBold } as const;
    const isArabicRun = parts.length > 1 && arabicRun.test(text);
    return { text, font, isRightToLeft: isRightToLeft || isArabicRun, width: measure(text, font) };
  });
}

function widthOfRuns(runs: readonly TextRun[]): number {
  return sumOf(runs, ({ width }) => width);
}

/**
 * The position of the baseline in a line. It leaves space for accents on capitals and for the lower parts of Arabic
 * letters.
 */
export function baseline(lineHeight: number, fontSize: number): number {
  return lineHeight / 2 + 0.32 * fontSize;
}

export function widthOf(lines: readonly Strip[]): number {
  return Math.max(0, ...lines.flatMap(({ marks }) => marks.map((mark) => mark.width)));
}
