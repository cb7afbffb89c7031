/*
 * Pins down which fields `checkQuote` marks, and with which words. The first table runs drafts
 * through `problemsOf`, which turns the nested problems into flat `field: words` strings. The
 * later tests take away a permission or lower the highest discount, and compare a changed draft
 * with a stored one to see what a colleague's earlier discounts and price tiers still allow.
 */
import { expect, it } from 'vitest';
import { permissions } from '#core/auth/permissions.ts';
import { problemMessages } from '#core/ui/form/form-problems.ts';
import { someDiscount, someLine, someQuote, someRules } from '../../testing/some-quote.ts';
import { checkQuote } from './check-quote.ts';
import { emptyItem, freeLine, type QuoteDraft, type QuoteItemDraft } from './quote-draft.ts';

/** `field: what is wrong`, as the form shows it. */
function problemsOf(draft: QuoteDraft, rules = someRules()): string[] {
  // A problem is either a plain text or a text with values to fill in. The values are not filled
  // in here, which is why expected messages contain `{count}` or `{most}` literally.
  const say = (problem: { text: { en: string } } | { en: string }) =>
    'text' in problem ? problem.text.en : problem.en;
  // A draft with an issue day is checked against itself, as a stored quote in which nothing was
  // changed. Its discounts then count as already given.
  const stored = draft.issuedOn === null ? undefined : draft;
  const problems = problemMessages(say, checkQuote(draft, rules, stored));
  return [...problems].map(([field, words]) => `${field}: ${words}`);
}

/**
 * A device with the two required fields, category and reported problem, so that a test sees just
 * the problem it adds.
 */
const phone: QuoteItemDraft = { ...emptyItem('phone'), reportedProblem: 'Écran cassé' };
const withDevice = (changes: Partial<QuoteItemDraft>) => someQuote({ devices: [{ ...phone, ...changes }] });
const withLine = (changes: Parameters<typeof someLine>[0]) =>
  someQuote({ counterLines: [someLine(changes)] });
/**
 * A catalogue part at its given price. Cases change `unitPrice` to move away from that price, or
 * set `givenPrice` to null to make it an open price.
 */
const cable = { kind: 'part', partId: 'cable', name: 'Câble', givenPrice: 500, unitPrice: 500 } as const;

// Limits are tested on both sides: 20 devices pass and 21 do not, 100 000 pieces pass and 100 001
// do not. Two pieces at 50 cost 100, so 100 off is accepted and 101 off is not. The 101 lines are
// one on a device and 100 on the counter, which shows that both kinds are counted together.
it.each<[string, QuoteDraft, string[]]>([
  ['a quote of one device', someQuote(), []],
  ['nothing', someQuote({ devices: [] }), ['devices: Add at least one device or one line.']],
  ['only lines', someQuote({ devices: [], counterLines: [someLine()] }), []],
  [
    'an untouched device',
    someQuote({ devices: [emptyItem()] }),
    [
      'devices.0.deviceCategoryId: Pick the device type.',
      'devices.0.reportedProblem: Enter the reported problem.',
    ],
  ],
  ['20 devices', someQuote({ devices: Array(20).fill(phone) }), []],
  ['21 devices', someQuote({ devices: Array(21).fill(phone) }), ['devices: 20 devices at most per quote.']],
  [
    '101 lines in all',
    someQuote({ devices: [{ ...phone, lines: [someLine()] }], counterLines: Array(100).fill(someLine()) }),
    ['counterLines: 100 lines at most per quote.'],
  ],
  [
    'a name of 151 characters',
    someQuote({ customerName: 'x'.repeat(151) }),
    ['customerName: At most {count} characters.'],
  ],
  ['that name of a known customer', someQuote({ customerName: 'x'.repeat(151), customerId: 'c' }), []],
  ['no phone number', someQuote({ customerPhone: '12' }), ['customerPhone: Invalid phone number.']],
  [
    'a day that is over',
    someQuote({ validUntil: '2026-03-01' }),
    ['validUntil: The date cannot be in the past.'],
  ],
  ['that day on a quote from before', someQuote({ validUntil: '2026-03-01', issuedOn: '2026-02-20' }), []],
  ['an empty line', withLine(freeLine('retail')), ['counterLines.0.name: This field is required.']],
  ['100 000 pieces', withLine({ qty: 100_000 }), []],
  ['100 001 pieces', withLine({ qty: 100_001 }), ['counterLines.0.qty: Invalid quantity.']],
  ['no number of pieces', withLine({ qty: undefined }), ['counterLines.0.qty: Invalid quantity.']],
  [
    'an open price that is missing',
    withLine({ ...cable, givenPrice: null, unitPrice: undefined }),
    ['counterLines.0.unitPrice: Enter the price of the open-price parts.'],
  ],
  [
    'a line beyond any amount',
    withLine({ qty: 100_000, unitPrice: 10_000_000 }),
    ['counterLines.0.unitPrice: The amount must not exceed {most}.'],
  ],
  ['a line for nothing', withLine({ qty: 2, unitPrice: 50, discountAmount: 100 }), []],
  [
    'more off than it costs',
    withLine({ qty: 2, unitPrice: 50, discountAmount: 101 }),
    ['counterLines.0.discountAmount: Invalid amount.'],
  ],
  [
    'more off a device than its labour and lines',
    withDevice({ laborPrice: 100, discount: someDiscount({ discountAmount: 101 }) }),
    ['devices.0.discount: Invalid amount.'],
  ],
  [
    'a discount without a reason',
    someQuote({ discount: someDiscount({ discountPercentBp: 1000, discountReason: ' ok ' }) }),
    ['discount: Give a reason (at least 3 characters).'],
  ],
  [
    'more than all of it',
    someQuote({ discount: someDiscount({ discountPercentBp: 10_001 }) }),
    ['discount: Invalid percentage (0 to 100).'],
  ],
])('judges %s', (_, draft, problems) => {
  expect(problemsOf(draft)).toEqual(problems);
});

it('holds whoever gives a discount to what their role allows, and nobody to what others have given', () => {
  // The limit is in basis points: 1000 is 10 %, so the 1001 below is the smallest percentage that
  // goes beyond it.
  const rules = someRules({}, { highestDiscount: 1000 });
  const tenth = someDiscount({ discountAmount: 50_000 });
  const more = someDiscount({ discountPercentBp: 1001 });
  const tooHigh = 'discount: Your role allows a discount of {most} at most.';
  expect(problemsOf(someQuote({ discount: tenth }), rules)).toEqual([]);
  expect(problemsOf(someQuote({ discount: more }), rules)).toEqual([tooHigh]);
  expect(problemsOf(withDevice({ discount: more }), rules)).toEqual([`devices.0.${tooHigh}`]);
  // The same discount passes once the quote has an issue day, because `problemsOf` then hands it
  // in as the stored quote too and the discount is not new.
  expect(problemsOf(someQuote({ discount: more, issuedOn: '2026-03-01' }), rules)).toEqual([]);
});

/**
 * Ten pieces at 35 000 make 350 000, so 35 000 off is 10 %. With one piece left, the same discount
 * takes the whole price. It still fits the line, so the quote's discount is marked and not the
 * line's. With eleven pieces it is about 9 % of 385 000, less than before, and passes.
 */
const ten = someLine({ qty: 10, unitPrice: 35_000, discountAmount: 35_000 });
const stored = someQuote({ issuedOn: '2026-03-01', devices: [], counterLines: [ten] });

it.each<[string, QuoteDraft, string[]]>([
  ['its note', { ...stored, note: 'Urgent' }, []],
  [
    'its pieces, of which one would cost nothing',
    { ...stored, counterLines: [{ ...ten, qty: 1 }] },
    ['discount'],
  ],
  ['its pieces, to more', { ...stored, counterLines: [{ ...ten, qty: 11 }] }, []],
  [
    'its discount',
    { ...stored, counterLines: [{ ...ten, discountAmount: 35_001 }] },
    ['counterLines.0.discountAmount'],
  ],
])('lets somebody without discounts correct in a quote with one: %s', (_, draft, marked) => {
  const others = new Set(permissions.filter((permission) => permission !== 'discounts.apply'));
  // Only the marked fields are compared, so the words can be empty.
  const say = () => '';
  const problems = problemMessages(say, checkQuote(draft, someRules({}, { permissions: others }), stored));
  expect([...problems.keys()]).toEqual(marked);
});

// A tier on a line is accepted because the stored quote has a line with that id. A copy with the
// id `new` is judged afresh, and so is the quote's own tier once it differs from the stored one.
it('lets somebody without price tiers correct what a colleague offered at one, and offer nothing more', () => {
  const line = someLine({ priceTier: 'wholesale' });
  const offered = someQuote({ issuedOn: '2026-03-01', priceTier: 'wholesale', counterLines: [line] });
  const others = new Set(permissions.filter((permission) => permission !== 'sales.use_price_tiers'));
  const marked = (draft: QuoteDraft) =>
    checkQuote(draft, someRules({}, { permissions: others }), offered).priceTier !== undefined;
  expect(marked({ ...offered, note: 'Urgent' })).toBe(false);
  expect(marked({ ...offered, counterLines: [line, { ...line, id: 'new' }] })).toBe(true);
  expect(marked({ ...offered, priceTier: 'semi_wholesale' })).toBe(true);
});

// Each discount of 10 % is within the limit by itself, but the device's and the quote's together
// are not. A line's discount has no limit check of its own, so 101 off a price of 1000 is caught
// by the check on the whole quote.
it('counts all discounts of a quote together', () => {
  const tenth = someDiscount({ discountPercentBp: 1000 });
  const rules = someRules({}, { highestDiscount: 1000 });
  const twice = { ...withDevice({ laborPrice: 100_000, discount: tenth }), discount: tenth };
  expect(problemsOf(twice, rules)).toEqual(['discount: Your role allows a discount of {most} at most.']);
  const line = someLine({ unitPrice: 1000, discountAmount: 101 });
  expect(problemsOf(someQuote({ devices: [], counterLines: [line] }), rules)).toHaveLength(1);
});

// Each case needs exactly one permission, and names the one field that is marked when that
// permission is missing.
it.each([
  ['sales.use_price_tiers', someQuote({ priceTier: 'wholesale' }), 'priceTier'],
  // Such a line comes from the copied quote of a colleague.
  ['sales.use_price_tiers', withLine({ priceTier: 'wholesale' }), 'priceTier'],
  ['discounts.apply', someQuote({ discount: someDiscount({ discountPercentBp: 1000 }) }), 'discount'],
  ['discounts.apply', withLine({ unitPrice: 500, discountAmount: 1 }), 'counterLines.0.discountAmount'],
  ['cases.set_price', withLine({ ...cable, unitPrice: 400 }), 'counterLines.0.unitPrice'],
] as const)('asks for %s', (right, draft, field) => {
  // Everything but the tested permission is granted, so no other missing right can add a problem.
  const others = new Set(permissions.filter((permission) => permission !== right));
  const problems = problemsOf(draft, someRules({}, { permissions: others }));
  expect(problems.map((problem) => problem.split(':')[0])).toEqual([field]);
});
