import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';

const root = join(import.meta.dirname, '../../..');
const sources = readdirSync(join(root, 'features'), { recursive: true, encoding: 'utf8' })
  .filter((file) => /(?<!\.test|\.gallery)\.tsx?$/.test(file))
  .map((file) => ({ file, source: withoutComments(readFileSync(join(root, 'features', file), 'utf8')) }));

/** Their titles say that these are the best, the latest or the largest of something. */
const chosenFew = [
  'cases/screens/case-detail/timeline/latest-events.tsx',
  'reports/data/dashboard/unpaid.ts',
  'sales/data/gallery/gallery.ts',
];

it('finds no list that ends at a number of its own, or people would miss the rest without a word', () => {
  // What is read up to a `limit` tells by `readPortion` or a `filteredList` how much there is. The others of the `FIRST` are
  // drawn right after them, and no repair has more than `MOST_DEVICES`.
  const isCut = /\bLIMIT (?!1\b)(?:\d|\$\{(?!limit\}))|\.slice\(0, (?!FIRST|MOST_DEVICES)[A-Z_]{2,}\)/;
  const cut = sources.filter(({ source }) => isCut.test(source));
  expect(cut.map(({ file }) => file).sort()).toEqual(chosenFew);
});

it('finds the rest offered wherever the first rows are shown', () => {
  const showing = sources.filter(({ source }) => /\buse(Portion|First)\(/.test(source));
  expect(showing.length).toBeGreaterThan(15);
  const silent = showing.filter(({ source }) => !/<Rest\b|\brows=\{use(Portion|First)\(/.test(source));
  expect(silent.map(({ file }) => file)).toEqual([]);
});

function withoutComments(source: string): string {
  return source.replace(/^ *\*.*$/gm, '');
}
