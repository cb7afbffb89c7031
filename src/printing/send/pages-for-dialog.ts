import type { PagePicture } from '#platform/print-pages.ts';
import { colorOf } from '../canvas/paint-marks.ts';
import { pictureOfPage } from '../canvas/picture-of-page.ts';
import { type BarsMark, type Mark, placedBars } from '../layout/marks.ts';
import type { Page } from '../pdf/page.ts';
import { MILLIMETRE, POINTS } from '../pdf/page-format.ts';
import { pagesOf } from '../pdf/printable-pdf.ts';
import type { Printable } from './print-dispatcher.ts';

const DPI = 300;

/** The unit of CSS, in points. */
const PIXEL = POINTS / 96;

/** The pages of a PDF as pictures for the system's print dialog. `dpi` is the resolution of the printer, if it is known. */
export async function pagesForDialog(
  { output, copies = 1 }: Printable,
  dpi?: number,
): Promise<PagePicture[]> {
  const pages = (await pagesOf(output, dpi)).map(drawn);
  return Array.from({ length: copies }, () => pages).flat();
}

/**
 * Bars stay shapes, which a printer draws with its own dots. In a picture, its driver would make some of them thicker
 * than others, and no scanner would read them.
 */
function drawn(page: Page): PagePicture {
  const { marks, width, height } = page;
  const picture = pictureOfPage({ ...page, marks: marks.filter((mark) => !isBars(mark)) }, DPI).toDataURL();
  if (picture === 'data:,') throw new Error('The page is too large to be drawn');
  // A browser stretches pictures to whole pixels of the screen, so this one has a whole number of them.
  const [right, bottom] = [width, height].map((side) => Math.ceil(side / PIXEL) * PIXEL) as [number, number];
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${right / PIXEL}" height="${bottom / PIXEL}" viewBox="0 0 ${right} ${bottom}">
<image href="${picture}" width="${width}" height="${height}" preserveAspectRatio="none"/>
${marks.filter(isBars).map(shapeOf).join('\n')}
</svg>`;
  return {
    picture: new Blob([svg], { type: 'image/svg+xml' }),
    width: width / MILLIMETRE,
    height: height / MILLIMETRE,
  };
}

function isBars(mark: Mark): mark is BarsMark {
  return mark.kind === 'bars';
}

function shapeOf(mark: BarsMark): string {
  const path = placedBars(mark).map(({ x, y, width, height }) => `M${x} ${y}h${width}v${height}h${-width}z`);
  return `<path fill="${colorOf(mark.shade)}" d="${path.join('')}"/>`;
}
