/*
 * Places the name, article code, price and barcode of a part on a label. The positions come from a
 * fixed table for two common sizes, and are calculated for the others. `line` turns a text and its
 * place into an element, or into nothing if the text is empty. A code that is too long for bars
 * becomes a QR code if the space is high enough, and otherwise appears as text alone.
 */
import { askedPrice } from '#core/money/asked-price.ts';
import type { Currency } from '#core/money/currency.ts';
import { barcodeModules } from '../code-128.ts';
import type { DocumentTexts } from '../document-texts.ts';
import { hasRoomForBars, type LabelElement, type LabelText, type PrintLabel, readable } from '../label.ts';
import { type DocumentPrintSettings, labelSides } from '../print-settings.ts';

interface PartLabelData {
  readonly name: string;
  readonly sku: string | null;
  readonly barcode: string | null;
  /** Undefined if the price is decided at each sale. */
  readonly price: number | undefined;
  readonly currency: Currency;
}

/** The positions on a label, in millimetres. */
interface Places {
  readonly name: Place;
  readonly sku: Place;
  readonly price: Place;
  readonly barcode: { readonly y: number; readonly height: number };
  readonly caption: { readonly y: number; readonly size: number };
}

type Place = Pick<LabelText, 'y' | 'size' | 'width' | 'anchor'>;

type Settings = Pick<DocumentPrintSettings, 'size' | 'widthMm' | 'heightMm'>;

/** The label for a part or its shelf, with its name, price and barcode. */
export function partLabel(part: PartLabelData, settings: Settings, t: DocumentTexts): PrintLabel {
  const { width, height } = labelSides(settings.size, settings);
  // `width` and `height` are the real sides of the label, also for a custom size.
  const places = fixedPlaces[settings.size] ?? flexiblePlaces(width, height);
  const line = (
    text: string,
    { anchor, ...place }: Place,
    { bold = true, isWhole = false } = {},
  ): LabelElement[] => {
    // Text keeps 2 mm from the left and right edges, which is why `room` below is the width less
    // 4.
    const x = anchor === 'right' ? width - 2 : anchor === 'center' ? width / 2 : 2;
    return text ? [{ kind: 'text', text, x, bold, anchor, isWhole, ...place }] : [];
  };
  const sku = part.sku?.trim() ?? '';
  // `||` and not `??`, so that a blank barcode also falls back to the article code.
  const code = part.barcode?.trim() || sku;
  const asked = part.price === undefined ? undefined : askedPrice(part.price, part.currency);
  // `\s` also matches non-breaking spaces, which become plain ones.
  const price = asked === undefined ? '' : t.money(asked, part.currency).replace(/\s/g, ' ');
  const { barcode, caption } = places;
  const room = width - 4;
  // Both ways need a code that gives at least one module. On 40x30 a QR code takes a square of 12
  // mm, centred at x = 2 + (36 - 12) / 2 = 14.
  const hasCode =
    hasRoomForBars(code, room) || (barcode.height >= LOWEST_QR && barcodeModules(code).length > 0);
  // Without a code, the text moves up to where the bars would begin.
  const captionY = hasCode ? caption.y : barcode.y;
  return {
    width,
    height,
    elements: [
      ...line(part.name, places.name),
      ...line(sku, places.sku, { bold: false }),
      ...line(price, places.price, { isWhole: true }),
      ...(hasCode ? [readable({ kind: 'barcode', data: code, x: 2, width: room, ...barcode })] : []),
      ...line(code, { y: captionY, size: caption.size, width: room, anchor: 'center' }, { bold: false }),
    ],
  };
}

/** In millimetres. Below that, the longest codes would have squares of a single dot. */
const LOWEST_QR = 9;

/**
 * On 50x25 the article code ends at 2 + 24 = 26 mm, where the space for the price starts: 48 - 22
 * = 26.
 */
const fixedPlaces: Partial<Record<Settings['size'], Places>> = {
  '40x30': {
    name: { y: 1.5, size: 2.6, width: 36, anchor: 'left' },
    sku: { y: 4.7, size: 2.2, width: 36, anchor: 'left' },
    price: { y: 7.3, size: 4.2, width: 36, anchor: 'left' },
    barcode: { y: 12.5, height: 12 },
    caption: { y: 24.9, size: 2.2 },
  },
  '50x25': {
    name: { y: 1.5, size: 2.4, width: 46, anchor: 'left' },
    sku: { y: 4.6, size: 2.2, width: 24, anchor: 'left' },
    price: { y: 4.2, size: 3.4, width: 22, anchor: 'right' },
    barcode: { y: 8.6, height: 11.6 },
    caption: { y: 20.6, size: 2.2 },
  },
};

/** The layout for any size: two lines of text, and the barcode in the remaining height. */
function flexiblePlaces(width: number, height: number): Places {
  const isLow = height < 25;
  // Relative to a label of 40 × 30, by the tighter side: 100 × 100 gives 2.5, which is limited to
  // 1.6.
  const scale = isLow ? 1 : Math.min(Math.max(Math.min(width / 40, height / 30), 0.8), 1.6);
  const margin = isLow ? 1.2 : 1.5;
  const small = isLow ? 2.2 : 2.3 * scale;
  const big = isLow ? 2.6 : 2.7 * scale;
  const secondLine = margin + big * 1.15;
  const captionY = height - margin - small;
  // The height between the second line and the caption, less a gap of 0.2. For 40 × 20 it is 9.22,
  // of which the bars take 7.
  const left = captionY - 0.2 - (secondLine + big * 1.15);
  const barHeight = Math.max(4, Math.min(isLow ? 7 : 14, left));
  // The article code and the price share the second line, half each, so they cannot meet.
  const half = (width - 4) / 2;
  return {
    name: { y: margin, size: big, width: width - 4, anchor: 'left' },
    sku: { y: secondLine, size: small, width: half, anchor: 'left' },
    price: { y: secondLine, size: big, width: half, anchor: 'right' },
    barcode: { y: captionY - 0.2 - barHeight, height: barHeight },
    caption: { y: captionY, size: small },
  };
}
