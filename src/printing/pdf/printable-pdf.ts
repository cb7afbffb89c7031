import type { DocumentOutput, LabelBatch } from '#documents/document.ts';
import type { PrintLabel } from '#documents/label.ts';
import { pictureOfBitmap } from '../canvas/mono-bitmap.ts';
import { drawLabel, loadLabelFonts } from '../labels/draw-label.ts';
import { layOutElement } from '../labels/lay-out-label.ts';
import { codeOfDots, type Mark } from '../layout/marks.ts';
import { usualPrinter } from '../printers/printer-profile.ts';
import { documentPages } from './document-pages.ts';
import type { Page } from './page.ts';
import { MILLIMETRE, POINTS } from './page-format.ts';
import { writePdf } from './write-pdf.ts';

/** Writes a document or labels as a PDF file, with as many copies of each page. */
export async function printablePdf(printable: DocumentOutput, copies = 1): Promise<Uint8Array<ArrayBuffer>> {
  const pages = await pagesOf(printable);
  return writePdf(
    pages.flatMap((page) => Array.from({ length: copies }, () => page)),
    printable.reference,
  );
}

/** The pages of a document, or one page for each label. `dpi` is the resolution of the label printer. */
export function pagesOf(printable: DocumentOutput, dpi: number = usualPrinter.dpi): Promise<Page[]> {
  return 'labels' in printable ? labelPages(printable, dpi) : documentPages(printable);
}

/** The resolution of texts. */
const DPI = 300;

async function labelPages({ labels }: LabelBatch, dpi: number): Promise<Page[]> {
  await loadLabelFonts(labels);
  return labels.map((label) => {
    const area = { width: label.width * MILLIMETRE, height: label.height * MILLIMETRE };
    const texts = label.elements.filter(({ kind }) => kind === 'text');
    const picture = pictureOfBitmap(drawLabel({ ...label, elements: texts }, DPI));
    return { ...area, marks: [{ kind: 'picture', x: 0, y: 0, ...area, picture }, ...codesOf(label, dpi)] };
  });
}

/** The codes of a label as shapes of whole dots of its printer. Scaled pictures of codes cannot be scanned. */
export function codesOf({ elements }: PrintLabel, dpi: number): Mark[] {
  return elements
    .flatMap((element) => (element.kind === 'text' ? [] : layOutElement(element, dpi)))
    .map((mark) => (mark.kind === 'bars' ? codeOfDots(mark, POINTS / dpi) : mark));
}

/** The file name for a document: `Devis · 12` becomes `Devis_12.pdf`. */
export function pdfFileName(name: string): string {
  return `${name.replace(/[^A-Za-z0-9._-]+/g, '_')}.pdf`;
}
