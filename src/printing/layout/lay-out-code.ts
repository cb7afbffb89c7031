/*
 * Lays out a barcode with its caption and, if there is data for it, a QR code, as one strip that
 * `flow` cannot split. The sheet decides the module sizes and whether both codes may share a line.
 */
import { barcodeModules } from '#documents/code-128.ts';
import type { DocCode } from '#documents/document.ts';
import { qrModules } from '../qr-modules.ts';
import { barcodeMark, qrMark } from './marks.ts';
import { setText, widthOf } from './set-text.ts';
import type { Sheet } from './sheet.ts';
import { beside, blank, joinedStrips, type Strip } from './strip.ts';

/** A barcode above its text. The QR code stands at the other end of the line, or below on a narrow roll. */
export function layOutCode({ barcodeData, barcodeHeight, qrData, qrSize }: DocCode, sheet: Sheet): Strip {
  const { barcodeModule, qrModule, dot, captionGap, qrGap, areSideBySide } = sheet.codes;
  const modules = barcodeModules(barcodeData);
  const module = barcodeModule(modules.length);
  const height = barcodeHeight * sheet.millimetre;
  const captionWidth = widthOf(setText(barcodeData, 'small', sheet, { ltr: true }));
  const isBeside = areSideBySide && qrData !== undefined;
  // Beside a QR code, the barcode takes only the width it needs. Bars of 180 above a caption of
  // 200 give a width of 200 and begin at 10. Otherwise both are centred on the sheet.
  const width = isBeside ? Math.max(modules.length * module, captionWidth) : sheet.width;
  const x = (width - modules.length * module) / 2;
  const bars = { ...barcodeMark(modules, { x, y: 0, module, height }), dot };
  const above = blank(sheet.gap);
  const barcode = [
    above,
    { height: height + captionGap, marks: [bars] },
    ...setText(barcodeData, 'small', sheet, { width, align: 'center', ltr: true }),
  ];
  if (qrData === undefined) return joinedStrips(barcode);

  const rows = qrModules(qrData);
  const side = rows.length * qrModule(qrSize, rows.length);
  // The QR code ends at the right edge, or is centred if it stands below.
  const place = isBeside ? sheet.width - side : (sheet.width - side) / 2;
  const qr = { height: side, marks: [{ ...qrMark(rows, place, 0, side / rows.length), dot }] };
  if (!isBeside) return joinedStrips([...barcode, blank(qrGap), qr]);
  return joinedStrips(
    beside([
      { x: 0, strips: [joinedStrips(barcode)] },
      { x: 0, strips: [joinedStrips([above, qr])] },
    ]),
  );
}
