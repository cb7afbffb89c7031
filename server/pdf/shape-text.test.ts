import { expect, it } from 'vitest';
import { shapeText } from './shape-text.ts';

it('joins Arabic letters, and leaves amounts and names among them in their order', () => {
  const width = (text: string) => shapeText(text, false, true).width;
  // Standing alone, these letters look different from joined ones.
  expect(width('سسس')).toBeLessThan(3 * width('س') - 200);
  const starts = (text: string) => shapeText(text, false, true).outlines.slice(0, 40);
  // The last word of a line that runs from right to left is at its left end.
  expect(starts('ثمن 1')).toBe(starts('1'));
  expect(starts('1 ثمن')).toBe(starts('ثمن'));
  expect(starts('من \u2066A 2\u2069')).toBe(starts('A'));
});
