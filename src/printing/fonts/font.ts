import { helveticaWidth } from './pdf-fonts.ts';

export interface Font {
  /** The fonts of the app know Arabic; Helvetica is text in a PDF. */
  readonly family: 'app' | 'helvetica';
  readonly size: number;
  readonly isBold: boolean;
}

/** How wide a line of text is. */
export type Measure = (text: string, font: Font) => number;

const families = {
  app: '"Inter Variable", "IBM Plex Sans Arabic", sans-serif',
  helvetica: 'Helvetica, Arial, sans-serif',
};

/** A font as canvases are told of it. */
export function cssFont({ family, size, isBold }: Font): string {
  return `${isBold ? 600 : 400} ${size}px ${families[family]}`;
}

/**
 * Makes the app's fonts ready for some texts. What is measured before has other widths than what is drawn later.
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

/** The page shapes texts itself: joined Arabic letters, and Latin words and digits among them. */
export const measureText: Measure = (text, font) => {
  if (font.family === 'helvetica') return (helveticaWidth(text, font.isBold) * font.size) / 1000;
  context ??= document.createElement('canvas').getContext('2d')!;
  context.font = cssFont(font);
  return context.measureText(text).width;
};
