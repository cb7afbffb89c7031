/*
 * Tests the rules between the part form and the saved part: which fields checkPart reports, and
 * what partOf makes of a typed model and of a margin the member may not see. The cases start from
 * one valid new part or one stored margin part and change only what they are about.
 */
import { expect, it } from 'vitest';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { checkPart, partOf, type TypedPart, typedPartOf } from './typed-part.ts';

/**
 * An empty form lacks a name and a selling price, so these two are enough to make it valid.
 */
const valid = { ...typedPartOf(undefined), name: 'Écran', sellPrice: 130_000 };
/**
 * The figures agree: 100,000 plus 25% is 125,000. The margin tests depend on that selling price.
 */
const stored = {
  ...partOf(valid, { stored: undefined, seesCosts: true }),
  id: 'écran',
  sku: 'ECR-1',
  priceMode: 'margin',
  marginBp: 2500,
  buyPrice: 100_000,
  sellPrice: 125_000,
} as PartSummary;

/**
 * Returns the names of the fields with a problem. checkPart also lists fields without one, as
 * undefined, and these are dropped.
 */
const problemsOf = (typed: Partial<TypedPart>, part?: PartSummary, seesCosts = true) => {
  const problems = checkPart({ ...valid, ...typed }, { stored: part, seesCosts });
  return Object.entries(problems).flatMap(([name, problem]) => (problem ? [name] : []));
};

it.each<[string, Partial<TypedPart>, string[]]>([
  ['nothing', {}, []],
  ['a name of one letter', { name: ' É ' }, ['name']],
  ['a SKU with a blank', { sku: 'ECR 1' }, ['sku']],
  ['a short barcode', { barcode: '123' }, ['barcode']],
  ['no price', { sellPrice: undefined }, ['sellPrice']],
  ['an open price', { sellPrice: undefined, priceMode: 'open' }, []],
  ['a margin of 1,000.01 %', { priceMode: 'margin', marginBp: 100_001, buyPrice: 1 }, ['marginBp']],
  ['a margin on nobody knows what', { priceMode: 'margin', marginBp: 2500 }, ['buyPrice']],
  ['empty packs', { packQty: 0 }, ['packQty']],
  ['no threshold', { alertThreshold: undefined }, ['alertThreshold']],
  ['no threshold for what nobody counts', { alertThreshold: undefined, trackStock: false }, []],
  ['a brand that is none', { typedModel: 'x'.repeat(61) }, ['typedModel']],
])('finds what is wrong with a part: %s', (_name, typed, expected) => {
  expect(problemsOf(typed)).toEqual(expected);
});

it('asks for a SKU once the part has one', () => {
  expect(problemsOf({ sku: '' }, stored)).toEqual(['sku']);
});

it('takes a model that was typed and not added', () => {
  const typed = { ...valid, typedModel: ' Apple  iPhone 13 Pro' };
  const { compatibleModels } = partOf(typed, { stored: undefined, seesCosts: true });
  expect(compatibleModels).toEqual([{ brand: 'Apple', model: 'iPhone 13 Pro' }]);
});

it.each([
  [125_000, 'margin'],
  [126_000, 'fixed'],
])('keeps a margin that the member may not see, unless they set another price: %s', (sellPrice, expected) => {
  // Stands for what a member without access to costs receives: the mode is still margin, but cost
  // and margin are null.
  const hidden = { ...stored, buyPrice: null, marginBp: null };
  const typed = { ...typedPartOf(hidden), sellPrice };
  expect(partOf(typed, { stored: hidden, seesCosts: false })).toMatchObject({
    priceMode: expected,
    sellPrice,
  });
});
