/*
 * Writes a small document without a canvas and reads the resulting bytes back as a PDF reader
 * would, checking its texts, page count and object positions. A second group of cases checks how
 * file names are made from document names.
 */
import { inflateSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { docText } from '#documents/blocks.ts';
import type { PrintDocument } from '#documents/document.ts';
import { measureWithoutCanvas } from '../testing/measure-without-canvas.ts';
import { layOutPages } from './document-pages.ts';
import { pdfFileName } from './printable-pdf.ts';
import { writePdf } from './write-pdf.ts';

/**
 * The text mixes an apostrophe, accents and two kinds of no-break space with characters that need
 * special bytes in the PDF's encoding.
 */
const document: PrintDocument = {
  type: 'invoice',
  size: 'a4',
  language: 'fr',
  bilingual: false,
  reference: 'FAC-7 · été',
  duplicateMark: 'DUPLICATA',
  blocks: [docText("Main-d'œuvre : −12\u202f345,50\u00a0€ — réglée")],
};

it('writes text that other programs find, under the mark of a duplicate, once for all copies', async () => {
  const pages = layOutPages(document, new Map(), measureWithoutCanvas);
  // Latin-1 turns each byte into one character, so positions in this string are byte positions in
  // the file.
  const file = Buffer.from(await writePdf([...pages, ...pages], document.reference)).toString('latin1');
  expect(textsOf(file)).toEqual(['DUPLICATA', "Main-d'\x9cuvre : \x7f12 345,50 \x80 \x97 réglée"]);
  // The space after the word keeps the page tree, `/Type /Pages`, out of the count.
  expect(file.match(/\/Type \/Page /g)).toHaveLength(2);

  // A PDF contains the position of each object, and the position of that list.
  const list = Number(/startxref\n(\d+)/.exec(file)?.[1]);
  // The first entry of the list ends in `65535 f` and is skipped, so the first place belongs to
  // object 1.
  const places = [...file.slice(list).matchAll(/^(\d{10}) 00000 n/gm)].map(([, place]) => Number(place));
  expect(places.map((place) => file.slice(place).split('\n', 1)[0])).toEqual(
    places.map((_, index) => `${index + 1} 0 obj`),
  );
});

/** The text with the characters that the PDF's encoding stores as other bytes: `œ`, `−`, `€` and `—`. */
function textsOf(file: string): string[] {
  // Inflates each stream, so it relies on all of them being compressed. A stream of 50 bytes or
  // less is stored as it is and would make this fail.
  const streams = [...file.matchAll(/stream\n([\s\S]*?)\nendstream/g)].map(([, packed = '']) =>
    inflateSync(Buffer.from(packed, 'latin1')).toString(),
  );
  const texts = [...streams.join().matchAll(/<([0-9a-f]+)> Tj/g)];
  return texts.map(([, hex = '']) => Buffer.from(hex, 'hex').toString('latin1'));
}

// A run of unsuitable characters becomes one underscore, so `é` and the space after it give a
// single one. An ending that is already there is kept.
it.each([
  ['DEV-000123', 'DEV-000123.pdf'],
  ['Relevé de compte · client 12', 'Relev_de_compte_client_12.pdf'],
  ['x.pdf', 'x.pdf.pdf'],
])('names the file of %s', (name, file) => {
  expect(pdfFileName(name)).toBe(file);
});
