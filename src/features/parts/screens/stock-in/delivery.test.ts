/*
 * Checks the pure delivery rules without rendering a form: how picked parts become lines, how
 * lines become the delivery to record, and which quantities are refused. Small builders at the top
 * supply a part, a delivery and a ready line, and the cases vary these by spreading other values
 * over them.
 */
import { expect, it } from 'vitest';
import { noPartChosen } from '../../components/picker/texts.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import {
  checkDelivery,
  type DeliveryLine,
  deliveryOf,
  deliveryTotal,
  emptyDelivery,
  withPart,
} from './delivery.ts';

/**
 * The cast lets a test part carry just the fields that the tested functions read.
 */
const part = (values: Partial<PartSummary>) =>
  ({ id: 'écran', trackStock: true, packQty: 1, buyPrice: null, ...values }) as PartSummary;
const screws = part({ id: 'vis', packQty: 10, buyPrice: 500 });

const delivery = (...lines: DeliveryLine[]) => ({ ...emptyDelivery('id'), lines, reference: 'F-1' });
/**
 * One piece of the screws at 500, taken from withPart so that the cases start from a line as the
 * form creates it.
 */
const [line] = withPart([], screws) as [DeliveryLine];

it('counts a part once more each time it is scanned', () => {
  const scanned = [screws, part({}), screws, screws].reduce(withPart, [] as DeliveryLine[]);
  expect(scanned.map(({ part, qty, unitCost }) => [part.id, qty, unitCost])).toEqual([
    ['vis', 3, 500],
    ['écran', 1, undefined],
  ]);
});

it('begins with a part, unless nobody counts its stock', () => {
  expect(emptyDelivery('id', screws).lines).toHaveLength(1);
  expect(emptyDelivery('id', part({ trackStock: false })).lines).toEqual([]);
});

// Both lines are typed as 2 packs. The screws come 10 to a pack and give 20 pieces; the other part
// has a pack size of 1 and stays at 2. Just the second has differs on, so it alone keeps its
// supplier and reference.
it('records packs as pieces, and another supplier only while it is asked for', () => {
  const packs = { ...line, qty: 2, inPacks: true, supplierId: 'sonatel', reference: 'B-2' };
  const typed = delivery(packs, { ...packs, part: part({}), differs: true });
  expect(deliveryOf(typed)?.lines).toEqual([
    { partId: 'vis', qty: 20, unitCost: 500 },
    { partId: 'écran', qty: 2, unitCost: 500, supplierId: 'sonatel', reference: 'B-2' },
  ]);
  // 20 pieces at 500 make 10,000, and 2 at 500 add 1,000.
  expect(deliveryTotal(typed)).toBe(11_000);
});

// The limit applies to pieces, not to the typed figure: 100,000 packs of 10 are exactly 1,000,000
// pieces and pass, while one pack more fails.
it.each([
  [1_000_000, false, false],
  [1_000_001, false, true],
  [100_000, true, false],
  [100_001, true, true],
  [0, false, true],
  ['invalid', false, true],
  [undefined, false, true],
] as const)('checks a quantity of %s, in packs: %s', (qty, inPacks, isWrong) => {
  const { lines } = checkDelivery(delivery({ ...line, qty, inPacks }));
  expect(lines).toEqual([{ qty: isWrong ? expect.anything() : undefined, unitCost: undefined }]);
});

it('asks for a part and for what it cost', () => {
  expect(checkDelivery(delivery()).lines).toBe(noPartChosen);
  expect(deliveryTotal(delivery({ ...line, unitCost: undefined }))).toBeUndefined();
});
