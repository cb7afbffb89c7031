import type { PaperDocument } from '#documents/document.ts';
import { layOutPages } from '#printing/pdf/document-pages.ts';
import { writePdf } from '#printing/pdf/write-pdf.ts';
import { measureOutlines, placeOutlines } from './place-outlines.ts';

/** Writes a document without pictures as a PDF file, with the same layout as the app. */
export function writeDocument(document: PaperDocument): Promise<Uint8Array<ArrayBuffer>> {
  return writePdf(layOutPages(document, new Map(), measureOutlines), document.reference, placeOutlines);
}
