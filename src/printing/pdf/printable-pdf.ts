import type { DocumentOutput, LabelBatch } from '#documents/document.ts';
import { pictureOfBitmap } from '../canvas/mono-bitmap.ts';
import { drawLabel, loadLabelFonts } from '../labels/draw-label.ts';
import { documentPages } from './document-pages.ts';
import type { Page } from './page.ts';
import { MILLIMETRE } from './page-format.ts';
import { writePdf } from './write-pdf.ts';

/** Writes a document or labels as a PDF file. */
export async function printablePdf(printable: DocumentOutput): Promise<Uint8Array<ArrayBuffer>> {
  return writePdf(await pagesOf(printable), printable.reference);
}

/** The pages of a document, or one page for each label. */
export function pagesOf(printable: DocumentOutput): Promise<Page[]> {
  return 'labels' in printable ? labelPages(printable) : documentPages(printable);
}

const DPI = 300;

async function labelPages({ labels }: LabelBatch): Promise<Page[]> {
  await loadLabelFonts(labels);
  return labels.map((label) => {
    const area = { width: label.width * MILLIMETRE, height: label.height * MILLIMETRE };
    const picture = pictureOfBitmap(drawLabel(label, DPI));
    return { ...area, marks: [{ kind: 'picture', x: 0, y: 0, ...area, picture }] };
  });
}

/** The file name for a document: `Devis · 12` becomes `Devis_12.pdf`. */
export function pdfFileName(name: string): string {
  return `${name.replace(/[^A-Za-z0-9._-]+/g, '_')}.pdf`;
}
