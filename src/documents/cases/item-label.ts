/*
 * Lays out the label that is stuck on a customer's device, as text, barcode and QR elements placed
 * in millimetres from the top left. The words are prepared once and then handed to one of three
 * fixed layouts, or to a flexible one that computes its sizes from the label's sides. In every
 * layout the barcode holds the reference followed by the device's index, so it differs between the
 * devices of a repair.
 */
import { firstStrongDirection } from '#core/l10n/direction.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { text } from '#core/l10n/text.ts';
import { formatDate } from '#core/time/format-date.ts';
import type { Zone } from '#core/time/zone.ts';
import { customerPhone } from '../customer-phone.ts';
import type { DocumentTexts } from '../document-texts.ts';
import { type LabelElement, type LabelText, type PrintLabel, readable } from '../label.ts';
import type { DocumentSize } from '../paper-sizes.ts';
import { type DocumentPrintSettings, labelSides } from '../print-settings.ts';

export interface ItemLabelData {
  /** `ATL-000123-R1` for a reopened repair. */
  readonly reference: string;
  readonly itemIndex: number;
  /**
   * Printed after the index, as in `2/3`.
   */
  readonly labelCount: number;
  readonly customerFirstName: string;
  readonly customerPhone: string;
  readonly deviceLabel: string;
  readonly receivedAt: number;
  readonly zone: Zone;
  readonly shopName: string;
  /**
   * Only printed below a QR code, so a label without one does not show it.
   */
  readonly shopPhone: string | undefined;
  /** The link with which the customer follows the repair. */
  readonly trackingLink: string | undefined;
}

type Options = Pick<DocumentPrintSettings, 'bilingual' | 'maskCustomerPhone' | 'widthMm' | 'heightMm'>;

/** The label for a customer's device. All lengths are in millimetres. */
export function itemLabel(
  data: ItemLabelData,
  size: DocumentSize,
  options: Options,
  t: DocumentTexts,
): PrintLabel {
  const { width, height } = labelSides(size, options);
  const words = wordsOf(data, options);
  // Only the 62x38 layout has a place for this caption.
  const caption = options.bilingual ? t.join(trackByQr) : undefined;
  const elements = () => {
    if (size === '50x25') return elements50x25(words);
    if (size === '40x30') return elements40x30(words);
    if (size === '62x38') return elements62x38(words, data, caption);
    return flexibleElements(words, data, width, height);
  };
  return { width, height, elements: elements().map(readable) };
}

const trackByQr = text('Suivi par QR', 'Track by QR', 'تتبّع عبر QR');

type Words = ReturnType<typeof wordsOf>;

function wordsOf(data: ItemLabelData, options: Options) {
  const { customerFirstName: name, reference } = data;
  const phone = customerPhone(data.customerPhone, options);
  // After a name written from right to left, the phone number is isolated so that its digits and
  // signs keep their own order.
  const shownPhone = phone && firstStrongDirection(name) === 'rtl' ? isolate(phone) : phone;
  // The separator is only there if it has a name before it and a phone number after it. This exact
  // ending is also given to the layouts as `end`, so it must stay the tail of `customer`.
  const number = name && phone ? ` · ${shownPhone}` : shownPhone;
  return {
    shop: data.shopName.toUpperCase(),
    count: `${data.itemIndex}/${data.labelCount}`,
    reference,
    code: `${reference}-${data.itemIndex}`,
    device: data.deviceLabel,
    customer: name + number,
    // If there is not enough space, the name is shortened, not the phone number.
    number,
    date: formatDate(data.receivedAt, 'fr', data.zone, { bare: true }),
  };
}

function line(
  words: string,
  [size, width]: readonly [size: number, width: number],
  [x, y]: readonly [x: number, y: number],
  { bold = false, anchor = 'left', end }: Partial<Pick<LabelText, 'bold' | 'anchor' | 'end'>> = {},
): LabelText {
  // Printers' built-in fonts only know the ordinary space.
  const plain = (text: string) => text.replace(/\s/g, ' ');
  const place = { x, y, size, width, anchor };
  // The ending gets the same replacement of spaces as the whole text, so that it still matches its
  // tail. An empty ending is left out.
  return { kind: 'text', text: plain(words), bold, ...place, ...(end && { end: plain(end) }) };
}

/** The repair's reference, in large. */
function referenceLine(
  { reference }: Words,
  room: readonly [size: number, width: number],
  place: readonly [x: number, y: number],
): LabelText {
  return { ...line(reference, room, place, bold), isWhole: true };
}

const bold = { bold: true };
const right = { anchor: 'right' } as const;

/**
 * The date ends at 48 and is 13 wide, so it starts at 35, and the customer's 32 from 2 end at 34.
 * Widening either one closes this gap of 1 mm.
 */
function elements50x25(words: Words): LabelElement[] {
  return [
    line(words.shop, [2.4, 37], [2, 1.5], bold),
    line(words.count, [2.4, 8], [48, 1.5], { ...bold, ...right }),
    referenceLine(words, [4.4, 46], [2, 4]),
    line(words.device, [2.3, 46], [2, 8.6]),
    line(words.customer, [2.3, 32], [2, 11], { end: words.number }),
    line(words.date, [2.3, 13], [48, 11], right),
    { kind: 'barcode', data: words.code, x: 2, y: 13.8, width: 46, height: 9.7 },
  ];
}

function elements40x30(words: Words): LabelElement[] {
  return [
    line(words.shop, [2.2, 28], [2, 1.5], bold),
    line(words.count, [2.2, 7], [38, 1.5], { ...bold, ...right }),
    referenceLine(words, [3.9, 36], [2, 3.9]),
    line(words.device, [2.2, 36], [2, 8]),
    line(words.customer, [2.2, 36], [2, 10.4], { end: words.number }),
    line(words.date, [2.2, 36], [2, 12.8]),
    { kind: 'barcode', data: words.code, x: 2, y: 15.5, width: 36, height: 13 },
  ];
}

function elements62x38(words: Words, data: ItemLabelData, caption: string | undefined): LabelElement[] {
  const { trackingLink, shopPhone } = data;
  // With a QR code, the text runs from 2.5 to 42 and the code starts at 44.5. Without one, it
  // takes the full width between margins of 2.5.
  const room = trackingLink ? 39.5 : 57;
  const elements: LabelElement[] = [
    line(words.shop, [2.6, room], [2.5, 2], bold),
    referenceLine(words, [5.3, room], [2.5, 4.8]),
    line(words.device, [2.6, room], [2.5, 10.6]),
    line(words.customer, [2.6, room], [2.5, 13.4], { end: words.number }),
    line(words.date, [2.6, room / 2], [2.5, 16.2]),
    line(words.count, [2.6, 10], [room + 2.5, 16.2], { ...bold, ...right }),
  ];
  if (caption) elements.push(line(caption, [2, room], [2.5, 19.2]));
  // Below the QR code, the barcode can use the whole width. Wide bars are easier to scan.
  elements.push({ kind: 'barcode', data: words.code, x: 2.5, y: 26, width: 57, height: 10 });
  if (trackingLink) elements.push({ kind: 'qr', data: trackingLink, x: 44.5, y: 2, size: 15 });
  // The phone number is centred at 52, the middle of a QR code that starts at 44.5 and is 15 wide.
  if (trackingLink && shopPhone) elements.push(line(shopPhone, [2.1, 16], [52, 18.5], { anchor: 'center' }));
  return elements;
}

/** The layout for any other size. Low labels leave out the shop and the date. */
function flexibleElements(words: Words, data: ItemLabelData, width: number, height: number): LabelElement[] {
  const isCompact = height < 25;
  // A label of 50 by 25 has a scale of 1. The tighter side decides: 70 by 30 gives 1.2, not 1.4.
  // The limits keep text from getting too small on narrow labels or too large on big ones.
  const scale = isCompact ? 1 : Math.min(Math.max(Math.min(width / 50, height / 25), 0.8), 1.6);
  const margin = isCompact ? 1.2 : 1.5;
  const qr = width >= 62 && height >= 30 ? data.trackingLink : undefined;
  const qrSide = hundredths(Math.min(scale * 15, height - 2 * margin));
  // On a label of 70 by 30 with a tracking link, the QR code is 18 wide, which leaves 70 - 4 - 20
  // = 46 for the text and the barcode.
  const room = width - 4 - (qr ? qrSide + 2 : 0);
  const small = isCompact ? 2.2 : hundredths(scale * 2.3);
  // Chosen so that the reference fits on its line.
  const big = hundredths(Math.min(isCompact ? 3.4 : scale * 4.4, (room - (isCompact ? 8 : 0)) / 8.06));
  // Low labels have two small lines, the device and the customer. Others also have the shop. This
  // count must follow the lists of elements below, or the barcode gets the wrong height.
  const lines = big * 1.15 + small * 1.2 * (isCompact ? 2 : 3) + 0.4;
  const left = height - 2 * margin - lines;
  // Rounded down, so that rounding never pushes the barcode up into the text. On the label of 70
  // by 30, the text takes 16.408 of the 27 inside the margins, and the remaining 10.592 becomes
  // 10.59.
  const barcodeHeight = Math.floor(100 * Math.max(4, Math.min(isCompact ? 7.5 : 14, left))) / 100;
  // On low labels, 2.2 * 3.6 is 7.92, so the minimum of 8 applies. It is the same 8 that was kept
  // free when the size of the reference was chosen, as both share a line there.
  const countRoom = Math.max(8, small * 3.6);
  const end = room + 2;

  const referenceY = margin + (isCompact ? 0 : small * 1.2);
  const deviceY = referenceY + big * 1.15;
  const customerY = deviceY + small * 1.2;
  const dateRoom = small * 5.7;
  const count = (y: number) => line(words.count, [small, countRoom], [end, y], { ...bold, ...right });
  // On low labels, the count is moved down by half the difference in size, to sit at mid-height of
  // the reference: 0.6 for sizes 3.4 and 2.2.
  const elements: LabelElement[] = isCompact
    ? [
        referenceLine(words, [big, room - countRoom - 1], [2, referenceY]),
        count(referenceY + (big - small) / 2),
        line(words.device, [small, room], [2, deviceY]),
        line(words.customer, [small, room], [2, customerY], { end: words.number }),
      ]
    : [
        line(words.shop, [small, room - countRoom - 1], [2, margin], bold),
        count(margin),
        referenceLine(words, [big, room], [2, referenceY]),
        line(words.device, [small, room], [2, deviceY]),
        line(words.customer, [small, room - dateRoom - 1], [2, customerY], { end: words.number }),
        line(words.date, [small, dateRoom], [end, customerY], right),
      ];
  // Placed from the bottom edge up, so any spare height ends up between the text and the barcode.
  const barcodeY = height - margin - barcodeHeight;
  elements.push({ kind: 'barcode', data: words.code, x: 2, y: barcodeY, width: room, height: barcodeHeight });
  if (!qr) return elements;
  elements.push({ kind: 'qr', data: qr, x: width - 2 - qrSide, y: margin, size: qrSide });
  if (data.shopPhone) {
    // Centred under the QR code, with a gap of 0.6.
    const place = [width - 2 - qrSide / 2, margin + qrSide + 0.6] as const;
    elements.push(line(data.shopPhone, [small * 0.8, qrSide + 2], place, { anchor: 'center' }));
  }
  return elements;
}

function hundredths(value: number): number {
  return Math.round(value * 100) / 100;
}
