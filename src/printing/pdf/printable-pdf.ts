import type { DocumentOutput, LabelBatch } from '#documents/document.ts';
import { pictureOfBitmap } from '../canvas/mono-bitmap.ts';
import { drawLabel, loadLabelFonts } from '../labels/draw-label.ts';
import { documentPages } from './document-pages.ts';
import type { Page } from './page.ts';
import { MILLIMETRE } from './page-format.ts';
import { writePdf } from './write-pdf.ts';

/** Writes a document or labels as a PDF file, so many times. */
export async function printablePdf(printable: DocumentOutput, copies = 1): Promise<Uint8Array<ArrayBuffer>> {
  const pages = await pagesOf(printable);
  return writePdf(Array.from({ length: Math.max(copies, 1) }, () => pages).flat(), printable.reference);
}

/** One copy on pages; of labels, as many as each is asked for. */
export function pagesOf(printable: DocumentOutput): Promise<Page[]> {
  return 'labels' in printable ? labelPages(printable) : documentPages(printable);
}

const DPI = 300;

async function labelPages({ labels }: LabelBatch): Promise<Page[]> {
  await loadLabelFonts(labels);
  return labels.flatMap((label) => {
    const area = { width: label.width * MILLIMETRE, height: label.height * MILLIMETRE };
    const picture = pictureOfBitmap(drawLabel(label, DPI));
    const page: Page = { ...area, marks: [{ kind: 'picture', x: 0, y: 0, ...area, picture }] };
    return Array<Page>(label.copies).fill(page);
  });
}

/** `Devis · 12` as `Devis_12.pdf` */
export function pdfFileName(name: string): string {
  return `${name.replace(/[^A-Za-z0-9._-]+/g, '_')}.pdf`;
}
