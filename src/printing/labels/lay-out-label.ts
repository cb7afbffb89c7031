/*
 * Turns the elements of a label, given in millimetres, into marks in printer dots. Texts are
 * shrunk or shortened to their width here, while codes take their whole-label position from
 * `barcodeInDots` and `qrInDots`. The measure can be replaced, which lets tests run without a
 * canvas.
 */
import { firstStrongDirection } from '#core/l10n/direction.ts';
import type { LabelElement, LabelText } from '#documents/label.ts';
import { type Font, type Measure, measureText } from '../fonts/font.ts';
import { fitLine } from '../layout/break-lines.ts';
import { barcodeMark, type Mark, qrMark, type TextMark } from '../layout/marks.ts';
import { baseline } from '../layout/set-text.ts';
import { barcodeInDots, qrInDots } from './dots.ts';

/** The position of a label's element, in dots of the printer. */
export function layOutElement(element: LabelElement, dpi: number, measure: Measure = measureText): Mark[] {
  switch (element.kind) {
    case 'text':
      return [layOutLabelText(element, dpi, measure)];
    case 'barcode': {
      const barcode = barcodeInDots(element, dpi);
      // A barcode for which `barcodeInDots` gives nothing leaves no mark.
      return barcode ? [barcodeMark(barcode.modules, barcode)] : [];
    }
    case 'qr': {
      const { rows, x, y, module } = qrInDots(element, dpi);
      return [qrMark(rows, x, y, module)];
    }
  }
}

const shareBefore = { left: 0, center: 0.5, right: 1 } as const;

export function layOutLabelText(label: LabelText, dpi: number, measure: Measure = measureText): TextMark {
  const scale = dpi / 25.4;
  const room = label.width * scale;
  const usual: Font = { family: 'app', size: 0.8 * label.size * scale, isBold: label.bold };
  // Text that must stay whole gets a smaller font instead of being cut: 250 dots wide in a room of
  // 200, it is set at 0.8 of its size. It is never enlarged.
  const shrunk = label.isWhole ? Math.min(1, room / measure(label.text, usual)) : 1;
  const font = { ...usual, size: shrunk * usual.size };
  const text = label.isWhole
    ? label.text
    : fitLine(label.text, room, (line) => measure(line, font), label.end);
  // Measured again after fitting, because the anchor below must use the width that is really
  // printed.
  const width = measure(text, font);
  return {
    kind: 'text',
    runs: [{ text, font, width, isRightToLeft: firstStrongDirection(text) === 'rtl' }],
    x: label.x * scale - shareBefore[label.anchor] * width,
    y: label.y * scale + baseline(1.2 * font.size, font.size),
    width,
  };
}
