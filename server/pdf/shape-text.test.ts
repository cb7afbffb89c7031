import { expect, it } from 'vitest';
import { shapeText } from './shape-text.ts';

it('joins Arabic letters, and leaves amounts and names among them in their order', () => {
  const width = (text: string) => shapeText(text, false, true).width;
  // Alone, these letters have tails that joined ones lack.
  expect(width('سسس')).toBeLessThan(3 * width('س') - 200);
  const starts = (text: string) => shapeText(text, false, true).outlines.slice(0, 40);
  // What is read last from the right begins the line on paper.
  expect(starts('ثمن 1')).toBe(starts('1'));
  expect(starts('1 ثمن')).toBe(starts('ثمن'));
  expect(starts('من \u2066A 2\u2069')).toBe(starts('A'));
});
