/*
 * Checks the geometry and the content of part labels. The first test turns the elements of a label
 * into rectangles and makes sure that they stay on the label and do not overlap, for the sizes on
 * offer and for a small and a large custom one. The others check which elements appear, and how
 * the price is rounded.
 */
import { describe, expect, it } from 'vitest';
import { defaultZone } from '#core/time/zone.ts';
import { documentKinds } from '../document-kinds.ts';
import { documentTexts } from '../document-texts.ts';
import { partLabel } from './part-label.ts';

const t = documentTexts({ language: 'fr', bilingual: false, arabicDigits: false, zone: defaultZone });
const part = {
  name: 'Écran Samsung Galaxy A52 5G avec châssis',
  sku: 'ECR-A52-5G',
  barcode: '6130000012345',
  price: 1_250_000,
  currency: 'DZD',
} as const;

describe('the label of a part', () => {
  // The custom sizes reach both limits of the flexible layout's scale: 25 × 25 is held at 0.8 and
  // 100 × 100 at 1.6.
  it.each([
    ...documentKinds.part_label.sizes.map((size) => ({ size, widthMm: 40, heightMm: 30 })),
    { size: 'custom', widthMm: 25, heightMm: 25 } as const,
    { size: 'custom', widthMm: 100, heightMm: 100 } as const,
  ])('has no line over another on $size of $widthMm × $heightMm', (settings) => {
    const { width, height, elements } = partLabel(part, settings, t);
    const boxes = elements.map((element) => {
      if (element.kind === 'qr') throw new Error('no such thing on this label');
      const { kind, x, y, width: room } = element;
      // `x` means the left edge, middle or right edge depending on the anchor, so it is first
      // converted to the left edge.
      const start =
        kind === 'barcode' || element.anchor === 'left'
          ? x
          : element.anchor === 'right'
            ? x - room
            : x - room / 2;
      return {
        start,
        end: start + room,
        top: y,
        bottom: y + (kind === 'barcode' ? element.height : element.size),
      };
    });
    for (const [index, box] of boxes.entries()) {
      expect(Math.min(box.start, box.top)).toBeGreaterThan(0);
      expect(box.end).toBeLessThan(width);
      expect(box.bottom).toBeLessThan(height);
      // Comparing with later boxes is enough to cover each pair once. The comparisons are strict,
      // so boxes may touch.
      const isOver = boxes
        .slice(index + 1)
        .some(
          (other) =>
            box.start < other.end &&
            other.start < box.end &&
            box.top < other.bottom &&
            other.top < box.bottom,
        );
      expect(isOver, JSON.stringify(elements[index])).toBe(false);
    }
  });

  it.each([
    ['40x20', []],
    ['40x30', ['qr']],
    ['50x25', ['qr']],
  ] as const)(
    'shows a code that is too long for bars on %s as text and %j, and no price that is made at the counter',
    (size, code) => {
      // 48 characters need at least 48 × 11 = 528 modules in Code 128, but the widest label here
      // has room for 46 × 8 = 368.
      const data = { ...part, barcode: 'x'.repeat(48), price: undefined };
      const { elements } = partLabel(data, { size, widthMm: 0, heightMm: 0 }, t);
      const shown = elements.map((element) => (element.kind === 'text' ? element.text : element.kind));
      // On 40x20 the bars would be 7 mm high, too low for a QR code, so the text alone remains.
      expect(shown).toEqual([part.name, part.sku, ...code, data.barcode]);
    },
  );

  it('names the price that the counter asks, where a margin leaves centimes', () => {
    const { elements } = partLabel(
      { ...part, price: 160_420 },
      { size: '50x25', widthMm: 0, heightMm: 0 },
      t,
    );
    // 1 604.20 DA is rounded up.
    expect(elements).toContainEqual(expect.objectContaining({ text: '1 605 DA' }));
  });
});
