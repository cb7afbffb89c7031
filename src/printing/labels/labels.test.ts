/*
 * Checks labels in two ways. Codes are read back from their bars with `readBars`, and texts are
 * compared as laid out or as they stand in the TSPL and ZPL programs. The layouts are made with
 * `measureWithoutCanvas`, so that the tests need no canvas for their text widths. The two program
 * tests at the end share one fixed `label`, whose expected coordinates follow from 203 / 25.4,
 * about 8 dots to the millimetre.
 */
import { describe, expect, it } from 'vitest';
import { defaultZone } from '#core/time/zone.ts';
import { itemLabel } from '#documents/cases/item-label.ts';
import { documentTexts } from '#documents/document-texts.ts';
import type { LabelElement, LabelText, PrintLabel } from '#documents/label.ts';
import { partLabel } from '#documents/parts/part-label.ts';
import { codesOf } from '../pdf/printable-pdf.ts';
import { measureWithoutCanvas } from '../testing/measure-without-canvas.ts';
import { printedCodes, readBars } from '../testing/read-bars.ts';
import { someLabel } from '../testing/some-document.ts';
import { dotsIn, labelInDots } from './dots.ts';
import { layOutElement, layOutLabelText } from './lay-out-label.ts';
import { tsplProgram } from './tspl.ts';
import { zplProgram } from './zpl.ts';

const t = documentTexts({ language: 'fr', bilingual: true, arabicDigits: false, zone: defaultZone });
const custom = { bilingual: true, maskCustomerPhone: true, widthMm: 80, heightMm: 40 };

describe.each([203, 300])('at %i dots to the inch', (dpi) => {
  it.each(['50x25', '40x30', '62x38', '40x20', 'custom'] as const)(
    'a label of %s can be scanned',
    async (size) => {
      const label = itemLabel(someLabel, size, custom, t);
      const { width, height } = labelInDots(label, dpi);
      const marks = label.elements.flatMap((element) => layOutElement(element, dpi, measureWithoutCanvas));
      // Text is included here, so a line that is anchored right or shortened wrongly fails at the
      // sides even though it has no code to scan.
      for (const mark of marks) {
        expect(mark.x).toBeGreaterThanOrEqual(0);
        expect(mark.x + mark.width).toBeLessThanOrEqual(width);
      }
      // Bars are placed relative to their mark, but `readBars` gets one picture of the whole
      // label. A bar at 4 in a mark at 110 therefore moves to 114.
      const bars = marks.flatMap((mark) =>
        mark.kind === 'bars'
          ? mark.bars.map((bar) => ({ ...bar, x: bar.x + mark.x, y: bar.y + mark.y }))
          : [],
      );
      // Whether a label carries a QR code depends on its size, so the link is expected only where
      // there is one. It comes after the barcode in the list.
      const link = label.elements.some(({ kind }) => kind === 'qr') ? [someLabel.trackingLink] : [];
      const codes = ['MNT-000123-R1-10', ...link];
      expect(await readBars(bars, width, height)).toEqual(codes);
      expect(await readBars(printedCodes(codesOf(label, dpi), dpi), width, height)).toEqual(codes);
    },
  );
});

it('makes a QR code of what is too long for a barcode', async () => {
  // 25 mm are 25 × 203 / 25.4 = 199.8 dots, hence the picture of 200 by 200 below.
  const label = itemLabel(someLabel, 'custom', { ...custom, widthMm: 25, heightMm: 25 }, t);
  expect(await readBars(printedCodes(codesOf(label, 203), 203), 200, 200)).toEqual(['MNT-000123-R1-10']);
});

it.each(['50x25', '40x30'] as const)(
  'makes a QR code of a part number of 48 characters on %s',
  async (size) => {
    // Code 128 takes 11 modules a character, so 48 characters need about 528 modules. The wider
    // label has only 400 dots.
    const barcode = 'ECR-GALAXY-A52-5G-NOIR-ORIGINAL-AVEC-CHASSIS-001';
    const part = { name: 'Écran', sku: 'ECR', barcode, price: 100, currency: 'DZD' } as const;
    const label = partLabel(part, { size, widthMm: 0, heightMm: 0 }, t);
    // One picture serves both sizes: 50 mm are 400 dots wide, and 30 mm are 240 dots high.
    expect(await readBars(printedCodes(codesOf(label, 203), 203), 400, 240)).toEqual([barcode]);
  },
);

it.each(['50x25', '40x30', '62x38', '40x20', 'custom'] as const)(
  'tells the whole reference and the number to call on a label of %s',
  (size) => {
    // The longest possible number: one that a device gave out without the server.
    const data = { ...someLabel, reference: 'MNT-00-000123-R12' };
    const label = itemLabel(data, size, { ...custom, bilingual: false, maskCustomerPhone: false }, t);
    const texts = label.elements.filter((element) => element.kind === 'text');
    // The text after fitting, as it would be printed. A reference that had been shortened would
    // hold `…` and not be found.
    const shown = texts.map((text) => layOutLabelText(text, 203, measureWithoutCanvas).runs[0]!.text);
    expect(shown).toContain(data.reference);
    // The name may be cut, but the number has to survive as the `end` that `fitLine` keeps.
    expect(shown).toContainEqual(expect.stringMatching(/^Ab.* · 0555 12 34 56$/));
    // Only the reference is passed on. The line with the number contains `·`, which TSPL sends as
    // a picture, so it could not be found as text.
    expect(
      new TextDecoder().decode(tsplProgram({ ...label, elements: texts.filter(isReference) }, 1, 203)),
    ).toContain(`"${data.reference}"`);
    const program = zplProgram({ ...label, elements: texts }, 1, 203);
    // ZPL writes `·` as `_C2_B7`, so for the other line only the digits after it are compared.
    expect(program).toContain(`^FD${data.reference}^FS`);
    expect(program).toContain('0555 12 34 56^FS');
  },
);

it.each([25, 40])('sets the price on a label of %i mm smaller rather than cut it', (widthMm) => {
  // The price is in hundredths: 125 000 000 becomes 1 250 000 DA.
  const part = { name: 'Écran', sku: 'ECR', barcode: null, price: 125_000_000, currency: 'DZD' } as const;
  const label = partLabel(part, { size: 'custom', widthMm, heightMm: 25 }, t);
  const price = label.elements.find(
    (element): element is LabelText => 'text' in element && element.bold && element.anchor === 'right',
  )!;
  const { runs, width } = layOutLabelText(price, 203, measureWithoutCanvas);
  expect(runs[0]!.text).toBe('1 250 000 DA');
  expect(width).toBeLessThanOrEqual(dotsIn(price.width, 203));
  // Captures the height and width of the letters and the width of the field. The program has no
  // measured text, so its fit is estimated at 0.55 of the letter width: 12 characters of 20 dots
  // take 132. The 5 spare dots allow for rounding.
  const field = /A0N,(\d+),(\d+)\^FB(\d+).*\^FD1 250 000 DA\^FS/.exec(zplProgram(label, 1, 203))!;
  expect(Number(field[2]) * 0.55 * '1 250 000 DA'.length).toBeLessThanOrEqual(Number(field[3]) + 5);
});

/**
 * Used by a test further up, which works because test bodies run after the module has loaded.
 */
const isReference = ({ text }: LabelText) => text.startsWith('MNT');

const elements: LabelElement[] = [
  { kind: 'text', text: 'ABC', x: 2, y: 3, size: 3, width: 30, bold: false, anchor: 'left' },
  { kind: 'text', text: 'say "A"^~', x: 48, y: 6, size: 2.5, width: 40, bold: true, anchor: 'right' },
  { kind: 'barcode', data: 'MNT-1', x: 2, y: 10, width: 46, height: 10 },
  { kind: 'qr', data: 'x', x: 2, y: 2, size: 8 },
];
const label: PrintLabel = { width: 57.5, height: 25, elements };

// The second text is anchored right at 48 mm, or 384 dots. Its size of 20 dots selects font 2 with
// letters of 12, so 9 characters take 108 and it starts at 276.
it('writes a label in TSPL', () => {
  expect(new TextDecoder().decode(tsplProgram(label, 2, 203)).split('\r\n')).toEqual([
    'SIZE 57.5 mm,25 mm',
    'GAP 2 mm,0 mm',
    'DIRECTION 1',
    'REFERENCE 0,0',
    'CLS',
    'TEXT 16,24,"3",0,1,1,"ABC"',
    'TEXT 276,48,"2",0,1,1,"say \\["]A\\["]^~"',
    'BARCODE 110,80,"128",80,0,0,2,2,"MNT-1"',
    'QRCODE 16,16,M,3,A,0,M2,"x"',
    'PRINT 1,2',
    '',
  ]);
});

// Here the field, not the text, is moved to the left: 384 − 320 = 64. Bold makes letters of 20
// dots 22 wide. `^` and `~` become hexadecimal, while quotes stay. The QR code stands at 15 rather
// than 16 to make up for the height of 1 in its `^BY`.
it('writes a label in ZPL', () => {
  expect(zplProgram(label, 2, 203).split('\n')).toEqual([
    '^XA',
    '^CI28',
    '^PW460',
    '^LL200',
    '^LH0,0',
    '^FO16,24^A0N,24,24^FB240,1,0,L^FH^FDABC^FS',
    '^FO64,48^A0N,20,22^FB320,1,0,R^FH^FDsay "A"_5E_7E^FS',
    '^FO110,80^BY2,2,80^BCN,80,N,N,N,A^FH^FDMNT-1^FS',
    '^FO16,15^BY2,2,1^BQN,2,3^FH^FDMA,x^FS',
    '^PQ2',
    '^XZ',
    '',
  ]);
});
