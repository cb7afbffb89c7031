import type { PagePicture } from '#platform/print-pages.ts';
import { pictureOfPage } from '../canvas/picture-of-page.ts';
import type { Page } from '../pdf/page.ts';
import { MILLIMETRE } from '../pdf/page-format.ts';
import { pagesOf } from '../pdf/printable-pdf.ts';
import type { Printable } from './print-dispatcher.ts';

const DPI = 300;

/** The pages of a PDF as pictures for the system's print dialog, in the resolution of a printer. */
export async function pagesForDialog({ output, copies = 1 }: Printable): Promise<PagePicture[]> {
  const pages = await Promise.all((await pagesOf(output)).map(drawn));
  return Array.from({ length: copies }, () => pages).flat();
}

async function drawn(page: Page): Promise<PagePicture> {
  const canvas = pictureOfPage(page, DPI);
  const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve));
  if (!picture) throw new Error('The page is too large to be drawn');
  return { picture, width: page.width / MILLIMETRE, height: page.height / MILLIMETRE };
}
