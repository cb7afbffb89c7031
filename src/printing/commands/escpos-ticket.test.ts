/*
 * Checks the exact bytes of tickets, from whole documents down to single texts and pictures.
 * Expected values are either hex strings, for commands, or lines of text with the commands
 * removed, for layout. `ticket` wraps blocks in a receipt, and `noDots` stands in for drawing, so
 * no canvas is needed.
 */
import { expect, it } from 'vitest';
import {
  docCode,
  docDivider,
  docRow,
  docSignatures,
  docSpacer,
  docTable,
  docText,
} from '#documents/blocks.ts';
import type { DocBlock, PrintDocument } from '#documents/document.ts';
import { somePrinter } from '../printers/some-printer.ts';
import { escPosBlocks, isTextModePrintable } from './escpos-document.ts';
import { escPosRasterImage } from './escpos-raster.ts';
import { encodeEscPosText, wrapText } from './escpos-text.ts';
import { renderEscPosDocument } from './escpos-ticket.ts';

function ticket(...blocks: DocBlock[]): PrintDocument {
  const kind = { type: 'intake_receipt', size: '80mm', language: 'fr', bilingual: false } as const;
  return { ...kind, reference: 'MNT-1', duplicateMark: undefined, blocks };
}

const hex = (bytes: ArrayLike<number>) => Buffer.from(Array.from(bytes)).toString('hex');
/**
 * 576 dots are 72 bytes per row, so two rows need 144. In the header of the picture these appear
 * as 4800 and 0200.
 */
const noDots = async () => ({ width: 576, height: 2, data: new Uint8Array(144) });

it('writes a ticket in the printer’s own letters where it has them all', async () => {
  const printer = somePrinter({ mode: 'text' });
  const merci = ticket(docText('Merci', { align: 'center' }));
  const reset = '1b45001d21001b4d001b6100';
  expect(hex(await renderEscPosDocument(merci, printer, noDots))).toBe(
    `1b401b74101b61014d657263690a${reset}1b64041d5630`,
  );
  // Neither the Arabic letters nor the euro sign have a code up to 255 or a replacement, so the
  // whole ticket becomes a picture although the printer is in text mode.
  for (const text of ['شكرا', '12 €']) {
    expect(hex(await renderEscPosDocument(ticket(docText(text)), printer, noDots))).toMatch(
      /^1b401d763000480002000{2}/,
    );
  }
});

it('lays lines out in columns', () => {
  const blocks = [
    docRow('Reste', '12\u202f500,00 DA'),
    docRow('Samsung Galaxy S23 Ultra avec sa boîte', '4 500 DA'),
    docDivider(),
    docTable({
      header: ['Pièce', 'Prix'],
      weights: [3, 1],
      endAligned: [1],
      rows: [{ cells: ['Écran', '900'] }],
    }),
    docText('DUPLICATA', { boxed: true, style: 'bold' }),
    docSignatures(['Client', 'Atelier']),
  ];
  expect(isTextModePrintable(blocks)).toBe(true);
  // Latin-1 turns each byte into one character, so accented letters still count as one column.
  const printed = Buffer.from(escPosBlocks(blocks, '58mm')).toString('latin1');
  // biome-ignore lint/suspicious/noControlCharactersInRegex: the commands between the lines
  const lines = printed.replace(/\x1b[@]|\x1b[tEMad].|\x1d!./gs, '').split('\n');
  // The captions fill 42 small characters, while the other lines fill at most 32 normal ones. The
  // empty string at the end follows the last line feed.
  expect(lines).toEqual([
    'Reste               12 500,00 DA',
    'Samsung Galaxy S23 Ultra avec sa',
    'boîte',
    '                        4 500 DA',
    '-'.repeat(32),
    'Pièce                       Prix',
    'Écran                        900',
    '*************',
    '  DUPLICATA  ',
    '*************',
    ` ${'_'.repeat(14)}  ${'_'.repeat(14)} `,
    '       Client               Atelier       ',
    '',
  ]);
});

it('cuts nothing off that is longer than a line', () => {
  const work = "Remplacement de l'écran et du connecteur de charge, nettoyage";
  const blocks = [
    docRow('Intervention', work),
    docSignatures(['Bon pour accord — signature client', 'Cachet']),
  ];
  const printed = Buffer.from(escPosBlocks(blocks, '58mm')).toString('latin1');
  // Looks for words, because wrapping may put a line break between any two of them. The dash is
  // missing from the list since it is printed as a hyphen.
  for (const word of `${work} accord signature client Cachet`.split(' ')) expect(printed).toContain(word);
});

it('prints codes, and feeds at least a line', () => {
  expect(hex(escPosBlocks([docSpacer(2), docSpacer(10)], '80mm'))).toBe('1b401b74101b64011b6403');
  const code = hex(escPosBlocks([docCode('MNT-1', { barcodeHeight: 40, qrData: 'é' })], '80mm'));
  // The height of 320 dots is limited to ff, and 07 counts the two characters of the prefix with
  // the five of the text.
  expect(code).toContain(`1d68ff1d77021d48021d6b4907${hex(Buffer.from('{BMNT-1'))}0a`);
  // Three fixed bytes and the two UTF-8 bytes of é make a length of 5.
  expect(code).toContain('1d286b0500315030c3a9');
});

it.each([
  ['MNT-000123-R1', '1d6b49'],
  // The printer would leave out a barcode that is wider than its paper.
  ['MNT-00-000123-R1', '1d763000'],
])('prints the barcode of %s on narrow paper', (reference, command) => {
  // The first reference needs 356 dots and gets the printer's own barcode command. The second
  // needs 422 and is sent as a picture.
  expect(hex(escPosBlocks([docCode(reference)], '58mm'))).toContain(command);
});

it('lets nothing that a customer writes become a command', () => {
  expect(hex(encodeEscPosText('A\x1bp\x10\u202f—€'))).toBe('41207020202d3f');
});

it('breaks texts between words, and words that are longer than a line', () => {
  // The rest of a broken word shares its line with the next word.
  expect(wrapText('un deux\n\nabcdefgh i', 5)).toEqual(['un', 'deux', '', 'abcde', 'fgh i']);
});

it('sends a long picture in pieces', () => {
  const bytes = escPosRasterImage({ width: 9, height: 300, data: new Uint8Array(600) });
  // Nine dots take two bytes, so a full strip has 8 bytes of header and 256 of data. Byte 6 of a
  // header is the low byte of its number of rows.
  const rows = [0, 1, 2].map((band) => bytes[band * (8 + 256) + 6]);
  expect([bytes.length, ...rows]).toEqual([3 * 8 + 600, 128, 128, 44]);
});
