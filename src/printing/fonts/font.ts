import { helveticaWidth } from './pdf-fonts.ts';

export interface Font {
  /** The app's fonts include Arabic. Helvetica stays text in a PDF. */
  readonly family: 'app' | 'helvetica';
  readonly size: number;
  readonly isBold: boolean;
}

/** Returns the width of a line of text. */
export type Measure = (text: string, font: Font) => number;

const families = {
  app: '"Inter Variable", "IBM Plex Sans Arabic", sans-serif',
  helvetica: 'Helvetica, Arial, sans-serif',
};

/** A font in the form that a canvas expects. */
export function cssFont({ family, size, isBold }: Font): string {
  return `${isBold ? 600 : 400} ${size}px ${families[family]}`;
}

/**
 * Loads the app's fonts for some texts. Call it before measuring: until then, texts have the widths of other fonts.
 *
 *     await loadFonts(document.blocks.flatMap(textsOfBlock));
 */
export async function loadFonts(texts: readonly string[]): Promise<void> {
  const characters = [...new Set(texts.join(' '))].join('');
  const families = ['"Inter Variable"', '"IBM Plex Sans Arabic"'];
  const fonts = families.flatMap((family) => [`400 16px ${family}`, `600 16px ${family}`]);
  await Promise.all(fonts.map((font) => document.fonts.load(font, characters)));
}

let context: CanvasRenderingContext2D | undefined;

/** Measures with a canvas, which joins Arabic letters and orders mixed text by itself. */
export const measureText: Measure = (text, font) => {
  if (font.family === 'helvetica') return (helveticaWidth(text, font.isBold) * font.size) / 1000;
  context ??= document.createElement('canvas').getContext('2d')!;
  context.font = cssFont(font);
  return context.measureText(text).width;
};
