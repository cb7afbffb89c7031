import bidiFactory from 'bidi-js';
import { Blob, Buffer, Direction, Face, Font, shape } from 'harfbuzzjs';
import { arabicLetters } from '#core/l10n/direction.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { readWoff } from './read-woff.ts';

// The standard fonts of PDF have no Arabic letters, and the server has no canvas to draw them. So Arabic text is set as
// outlines.

/** A line of text. Coordinates are in font units, to the right and upwards from its start. */
export interface ShapedText {
  readonly width: number;
  /** The outlines of the letters, as PDF drawing commands. */
  readonly outlines: string;
}

/** The units that a font's size is divided into. */
export const UNITS = 1000;

const bidi = bidiFactory();
const shaped = new Map<string, ShapedText>();

/** Joins Arabic letters, and puts text of both directions in the right order. */
export function shapeText(text: string, isBold: boolean, isRightToLeft: boolean): ShapedText {
  const key = JSON.stringify([text, isBold, isRightToLeft]);
  const known = shaped.get(key);
  if (known) return known;
  let width = 0;
  const outlines: string[] = [];
  for (const piece of piecesOf(text, isRightToLeft)) {
    const font = fontOf(piece.letters, isBold);
    const buffer = new Buffer();
    buffer.addText(piece.text);
    buffer.guessSegmentProperties();
    buffer.setDirection(piece.isRightToLeft ? Direction.RTL : Direction.LTR);
    shape(font, buffer);
    for (const {
      codepoint: glyph,
      xAdvance = 0,
      xOffset = 0,
      yOffset = 0,
    } of buffer.getGlyphInfosAndPositions()) {
      outlines.push(outlineOf(font, glyph, width + xOffset, yOffset));
      width += xAdvance;
    }
  }
  const result = { width, outlines: outlines.join(' ') };
  shaped.set(key, result);
  return result;
}

interface Piece {
  readonly text: string;
  readonly letters: 'arabic' | 'latin';
  readonly isRightToLeft: boolean;
}

const isArabic = new RegExp(`[${arabicLetters}]`);

/** Splits a text by font and direction, in the order from left to right. */
function piecesOf(text: string, isRightToLeft: boolean): readonly Piece[] {
  const embedding = bidi.getEmbeddingLevels(text, isRightToLeft ? 'rtl' : 'ltr');
  const pieces: Piece[] = [];
  for (const index of bidi.getReorderedIndices(text, embedding)) {
    const letter = text[index]!;
    if (!withoutMarks(letter)) continue;
    const letters = isArabic.test(letter) ? 'arabic' : 'latin';
    const runsLeft = embedding.levels[index]! % 2 === 1;
    const last = pieces.at(-1);
    if (last?.letters === letters && last.isRightToLeft === runsLeft) {
      pieces[pieces.length - 1] = { ...last, text: runsLeft ? letter + last.text : last.text + letter };
    } else {
      pieces.push({ text: letter, letters, isRightToLeft: runsLeft });
    }
  }
  return pieces;
}

const fonts = new Map<string, Font>();

function fontOf(letters: Piece['letters'], isBold: boolean): Font {
  const key = `${letters} ${isBold}`;
  const known = fonts.get(key);
  if (known) return known;
  const file = readWoff('ibm-plex-sans-arabic', letters, isBold ? 600 : 400);
  const font = new Font(new Face(new Blob(file.buffer)));
  fonts.set(key, font);
  return font;
}

/** Converts quadratic curves, which TrueType fonts use, to cubic ones, the only kind in PDF. */
function outlineOf(font: Font, glyph: number, x: number, y: number): string {
  let at: readonly number[] = [0, 0];
  const commands = font.glyphToJson(glyph).map(({ type, values }) => {
    const points = values.map((value, index) => value + (index % 2 === 0 ? x : y));
    const from = at;
    if (points.length > 0) at = points.slice(-2);
    if (type === 'M') return `${points.join(' ')} m`;
    if (type === 'L') return `${points.join(' ')} l`;
    if (type === 'C') return `${points.join(' ')} c`;
    if (type !== 'Q') return 'h';
    const bend = points.slice(0, 2);
    const towards = (end: readonly number[]) =>
      end.map((value, index) => value + (2 / 3) * (bend[index]! - value));
    return `${[...towards(from), ...towards(at), ...at].map((value) => value.toFixed(1)).join(' ')} c`;
  });
  return commands.join(' ');
}
