/*
 * Plays through what happens at the counter, as steps applied one after another to an empty cart,
 * and checks the cart, its issues and the sale made from it. The first table holds sales that must
 * go through, the second holds carts judged with full rights and with none. The tests after them
 * cover discount limits, the merging of lines, the start of a new cart, stock and payments that
 * follow the total. Amounts are in hundredths of a dinar, so 50_000 is 500 DA, and percentages are
 * in basis points, so 1000 is 10 %.
 */
import { expect, it } from 'vitest';
import type { paymentMethods } from '#core/codes/payments.ts';
import type { PartSummary } from '#features/parts/data/index.ts';
import type { UsedDevice } from '#features/used-devices/data/index.ts';
import {
  addFreeLine,
  addPart,
  addUsedDevice,
  type Cart,
  cartAmounts,
  emptyCart,
  hasStockFor,
  priceOf,
  removeLine,
  setCashReceived,
  setCustomer,
  setDiscount,
  setMethodAmount,
  setPrice,
  setQuantity,
  setTier,
  stepLine,
  toggleCredit,
  toggleMethod,
} from './cart.ts';
import { type CartRules, cartIssues } from './cart-issues.ts';
import { saleOf } from './sale-of-cart.ts';
import { changeDue } from './tender.ts';

/**
 * A tracked part at a fixed price with 9 pieces in stock, unless `values` say otherwise. The cast
 * lets the remaining fields be missing, so a test that needs one has to give it.
 */
const part = (id: string, values: Partial<PartSummary>) =>
  ({
    id,
    name: id,
    priceMode: 'fixed',
    sellPriceSemiWholesale: null,
    sellPriceWholesale: null,
    trackStock: true,
    qtyCache: 9,
    reservedQtyCache: 0,
    ...values,
  }) as PartSummary;

/**
 * Has a semi-wholesale price but no wholesale price.
 */
const cable = part('cable', { sellPrice: 50_000, sellPriceSemiWholesale: 45_000 });
/**
 * The price is not a whole number of dinars: the tests expect 100_000 for one piece. Of the 3 in
 * stock 1 is reserved, so 2 can be sold.
 */
const cover = part('cover', { sellPrice: 99_995, qtyCache: 3, reservedQtyCache: 1 });
/**
 * With an open price it cannot be sold until somebody types one, and its stock is not counted.
 */
const service = part('service', { sellPrice: 0, priceMode: 'open', trackStock: false });

const usedDevice = (id: string, askingPrice: number | null) =>
  ({ id, reference: id, brand: 'Galaxy A54', askingPrice }) as UsedDevice;
const galaxy = usedDevice('galaxy', 4_000_000);
/**
 * Without an asking price, a used device needs a typed one, like a part with an open price.
 */
const unpriced = usedDevice('unpriced', null);

const amel = { id: 'amel', name: 'Amel', phone: null };
/**
 * A discount is either an amount or a percentage. The null tells `cartIssues` to read the amount;
 * in `percent` below, the percentage is set and wins.
 */
const off = (discountAmount: number) => ({ discountAmount, discountPercentBp: null });
const percent = (discountPercentBp: number) => ({ discountAmount: 0, discountPercentBp });

/**
 * The limit of 10_000 is 100 %, so it does not stop any discount that is valid.
 */
const everything: CartRules = {
  mayUsePriceTiers: true,
  mayApplyDiscounts: true,
  highestDiscount: 10_000,
  maySetPrices: true,
  maySellOnCredit: true,
  allowsNegativeStock: true,
};
/**
 * The opposite of `everything` in each field. Comparing the two shows which issues depend on
 * rights and settings and which stop anybody.
 */
const nothing: CartRules = {
  mayUsePriceTiers: false,
  mayApplyDiscounts: false,
  highestDiscount: 0,
  maySetPrices: false,
  maySellOnCredit: false,
  allowsNegativeStock: false,
};

/** Each step is one thing that somebody does at the counter. */
type Step = (cart: Cart) => Cart;
/**
 * Each call starts from a new empty cart, so tests share no state. The id `sale` is fixed, which
 * lets a test see when a cart gets a new one.
 */
const after = (...steps: Step[]) => steps.reduce((cart, step) => step(cart), emptyCart('sale', 'DZD'));
/**
 * Drops the line keys but keeps the order, so the expected lists also check which issue comes
 * first.
 */
const kinds = (cart: Cart, rules: CartRules) => cartIssues(cart, rules).map(({ kind }) => kind);

const addCable: Step = (cart) => addPart(cart, cable);
const addCover: Step = (cart) => addPart(cart, cover);
/**
 * This is a toggle: cash is already chosen in a new cart, so `pay('cash')` as the first payment
 * step takes it away.
 */
const pay =
  (method: keyof typeof paymentMethods.labels): Step =>
  (cart) =>
    toggleMethod(cart, method);

// Each row gives a title, the steps, and the expected total, payments and change. Lines are
// addressed by key, `part:<id>:<tier>` or `device:<id>`. Cash takes the whole total unless the
// steps say otherwise. Totals come out in whole dinars: 75_000 less 5 % is 71_250, which is sold
// for 71_300. A method without a typed sum takes the rest, so 20_000 in cash leaves 30_000 of
// 50_000 for the card.
it.each<[string, Step[], { total: number; paid: (string | number)[]; change?: number }]>([
  ['one article in exact cash', [addCable], { total: 50_000, paid: ['cash', 50_000] }],
  ['the same article twice', [addCable, addCable], { total: 100_000, paid: ['cash', 100_000] }],
  [
    'the same article twice, whose price was corrected in between',
    [(cart) => addPart(cart, part('cable', { sellPrice: 500_000 })), addCable],
    { total: 100_000, paid: ['cash', 100_000] },
  ],
  [
    'with a note of 2,000 DA',
    [addCable, addCover, (cart) => setCashReceived(cart, 200_000)],
    { total: 150_000, paid: ['cash', 150_000], change: 50_000 },
  ],
  [
    'at semi-wholesale, where only one of them has such a price',
    [addCable, addCover, (cart) => setTier(cart, 'semi_wholesale')],
    { total: 145_000, paid: ['cash', 145_000] },
  ],
  [
    'at a price that was agreed on',
    [addCable, addCable, (cart) => setPrice(cart, 'part:cable:retail', 40_000)],
    { total: 80_000, paid: ['cash', 80_000] },
  ],
  [
    'less 10 %, halves up',
    [addCover, (cart) => setDiscount(cart, percent(1000))],
    { total: 90_000, paid: ['cash', 90_000] },
  ],
  [
    'less 5 %, in dinars that can be paid',
    [
      (cart) => addPart(cart, part('cable', { sellPrice: 75_000 })),
      (cart) => setDiscount(cart, percent(500)),
    ],
    { total: 71_300, paid: ['cash', 71_300] },
  ],
  [
    'less an amount, in another way',
    [addCable, (cart) => setDiscount(cart, off(5000)), pay('card_tpe')],
    { total: 45_000, paid: ['card_tpe', 45_000] },
  ],
  [
    'partly by card',
    [addCable, (cart) => setMethodAmount(cart, 'cash', 20_000), pay('card_tpe')],
    { total: 50_000, paid: ['cash', 20_000, 'card_tpe', 30_000] },
  ],
  [
    'in cash after all, though the card was tapped first',
    [addCable, pay('card_tpe'), pay('cash'), (cart) => setCashReceived(cart, 100_000)],
    { total: 50_000, paid: ['cash', 50_000], change: 50_000 },
  ],
  [
    'by cheque in place of the second of two ways',
    [
      addCable,
      pay('card_tpe'),
      (cart) => setMethodAmount(cart, 'card_tpe', 20_000),
      pay('cash'),
      pay('cheque'),
    ],
    { total: 50_000, paid: ['card_tpe', 20_000, 'cheque', 30_000] },
  ],
  [
    'partly on credit',
    [
      addCable,
      (cart) => setCustomer(cart, amel),
      (cart) => setMethodAmount(cart, 'cash', 20_000),
      toggleCredit,
    ],
    { total: 50_000, paid: ['cash', 20_000] },
  ],
  ['on credit', [addCable, (cart) => setCustomer(cart, amel), toggleCredit], { total: 50_000, paid: [] }],
  [
    'for the sum that is shown, by two cards',
    [
      addCover,
      pay('card_tpe'),
      (cart) => setMethodAmount(cart, 'card_tpe', 40_000),
      pay('ccp_baridimob'),
      (cart) => setMethodAmount(cart, 'ccp_baridimob', 60_000),
    ],
    { total: 100_000, paid: ['card_tpe', 40_000, 'ccp_baridimob', 60_000] },
  ],
  [
    'for the sum that is shown, in cash',
    [
      (cart) => addPart(cart, part('cable', { sellPrice: 128_250 })),
      (cart) => setCashReceived(cart, 128_300),
    ],
    { total: 128_300, paid: ['cash', 128_300], change: 0 },
  ],
  [
    'something that is no part, which stands in the next cart again',
    [
      (cart) => addFreeLine(cart, { name: ' Adaptateur ', unitPrice: 30_000, qty: 2 }),
      (cart) => addFreeLine(cart, { name: ' ', unitPrice: 1, qty: 1 }),
    ],
    { total: 60_000, paid: ['cash', 60_000] },
  ],
  [
    'one used device, however often it is tapped, at the price that was agreed on',
    [
      (cart) => addUsedDevice(cart, galaxy),
      (cart) => addUsedDevice(cart, galaxy),
      (cart) => stepLine(cart, 'device:galaxy', 1),
      (cart) => setPrice(cart, 'device:galaxy', 3_800_000),
      (cart) => setTier(cart, 'wholesale'),
      (cart) => addUsedDevice(cart, galaxy),
    ],
    { total: 3_800_000, paid: ['cash', 3_800_000] },
  ],
  [
    'a used device at its new price, once it is scanned again',
    [(cart) => addUsedDevice(cart, galaxy), (cart) => addUsedDevice(cart, usedDevice('galaxy', 4_500_000))],
    { total: 4_500_000, paid: ['cash', 4_500_000] },
  ],
  [
    'a part at its price, once it has one, instead of what was typed before',
    [
      (cart) => addPart(cart, part('new', { sellPrice: 0 })),
      (cart) => setPrice(cart, 'part:new:retail', 70_000),
      (cart) => addPart(cart, part('new', { sellPrice: 50_000 })),
    ],
    { total: 100_000, paid: ['cash', 100_000] },
  ],
  [
    'a used device at its price, once it has one, instead of what was typed before',
    [
      (cart) => addUsedDevice(cart, unpriced),
      (cart) => setPrice(cart, 'device:unpriced', 3_000_000),
      (cart) => addUsedDevice(cart, usedDevice('unpriced', 4_500_000)),
    ],
    { total: 4_500_000, paid: ['cash', 4_500_000] },
  ],
  [
    'a used device at its new price again, after another was typed',
    [
      (cart) => addUsedDevice(cart, galaxy),
      (cart) => setPrice(cart, 'device:galaxy', 3_800_000),
      (cart) => addUsedDevice(cart, usedDevice('galaxy', 4_500_000)),
      (cart) => setPrice(cart, 'device:galaxy', undefined),
    ],
    { total: 4_500_000, paid: ['cash', 4_500_000] },
  ],
  [
    'nothing of what was taken out again',
    [addCable, addCover, (cart) => stepLine(cart, 'part:cover:retail', -1), (cart) => removeLine(cart, 'x')],
    { total: 50_000, paid: ['cash', 50_000] },
  ],
])('sells %s', (_, steps, { total, paid, change = 0 }) => {
  const cart = after(...steps);
  const sale = saleOf(cart);
  // No issue may remain even though stock is not limited here and every right is given; what is
  // left to check is the cart itself.
  expect(cartIssues(cart, everything)).toEqual([]);
  expect(cartAmounts(cart).total).toBe(total);
  // Methods and amounts are flattened into one list, so their order counts too. A sale wholly on
  // credit gives an empty list, as a debt is not a payment.
  expect(sale.tenders.flatMap(({ method, amount }) => [method, amount])).toEqual(paid);
  // Rows that name no change expect 0. With 200_000 received for 150_000, it is 50_000.
  expect(changeDue(cart.tender)).toBe(change);
});

// The two lists are the issues with `everything` and with `nothing`. A missing price or a wrong
// payment stops both, while another tier, a changed price or a discount stops only the second.
// Three covers against the 2 available are out of stock only where negative stock is not allowed.
// Taking the customer out also ends the credit, so that row expects `unpaid` and not
// `creditNeedsCustomer`.
it.each<[string, Step[], string[], string[]]>([
  ['an empty cart', [], ['empty'], ['empty']],
  ['another tier', [addCable, (cart) => setTier(cart, 'wholesale')], [], ['tierLocked']],
  ['a part without a price', [(cart) => addPart(cart, service)], ['priceRequired'], ['priceRequired']],
  [
    'a part that nobody has priced',
    [(cart) => addPart(cart, part('new', { sellPrice: 0 }))],
    ['priceRequired'],
    ['priceRequired'],
  ],
  [
    'its typed price, which is no discount',
    [(cart) => addPart(cart, service), (cart) => setPrice(cart, 'part:service:retail', 70_000)],
    [],
    [],
  ],
  [
    'a used device without a price',
    [(cart) => addUsedDevice(cart, unpriced)],
    ['priceRequired'],
    ['priceRequired'],
  ],
  [
    'a used device below what is asked for it',
    [(cart) => addUsedDevice(cart, galaxy), (cart) => setPrice(cart, 'device:galaxy', 1)],
    [],
    ['overrideNotAllowed'],
  ],
  [
    'a changed price',
    [addCable, (cart) => setPrice(cart, 'part:cable:retail', 1)],
    [],
    ['overrideNotAllowed'],
  ],
  ['the same price typed', [addCable, (cart) => setPrice(cart, 'part:cable:retail', 50_000)], [], []],
  [
    'more than there are, at two prices',
    [
      addCover,
      addCover,
      (cart) => setPrice(cart, 'part:cover:retail', 100_000),
      (cart) => setTier(cart, 'wholesale'),
      addCover,
      (cart) => setTier(cart, 'retail'),
    ],
    [],
    ['outOfStock'],
  ],
  ['a discount', [addCable, (cart) => setDiscount(cart, percent(1))], [], ['discountNotAllowed']],
  [
    'a discount that is more than the price',
    [addCable, (cart) => setDiscount(cart, off(50_001))],
    ['discountInvalid'],
    ['discountInvalid'],
  ],
  ['no payment', [addCable, pay('cash')], ['unpaid'], ['unpaid']],
  [
    'too large a payment',
    [addCable, (cart) => setMethodAmount(cart, 'cash', 50_001)],
    ['overpaid'],
    ['overpaid'],
  ],
  [
    'an amount that nobody can read, with the rest on credit',
    [
      addCable,
      (cart) => setCustomer(cart, amel),
      (cart) => setMethodAmount(cart, 'cash', 'invalid'),
      toggleCredit,
    ],
    ['amountUnreadable'],
    ['amountUnreadable', 'creditNotAllowed'],
  ],
  [
    'credit for nobody',
    [addCable, toggleCredit],
    ['creditNeedsCustomer'],
    ['creditNotAllowed', 'creditNeedsCustomer'],
  ],
  [
    'credit for somebody who was taken out again',
    [addCable, (cart) => setCustomer(cart, amel), toggleCredit, (cart) => setCustomer(cart, undefined)],
    ['unpaid'],
    ['unpaid'],
  ],
  [
    'too small a note',
    [addCable, (cart) => setCashReceived(cart, 20_000)],
    ['cashReceivedTooLow'],
    ['cashReceivedTooLow'],
  ],
])('tells what is wrong with %s', (_, steps, forOwner, forCashier) => {
  // The same steps are judged twice, so a difference between the lists can come only from the
  // rules.
  expect(kinds(after(...steps), everything)).toEqual(forOwner);
  expect(kinds(after(...steps), nothing)).toEqual(forCashier);
});

// The limit itself is still allowed. 5 % of 50_000 is 2500, so 2500 passes and 2501 does not; as a
// percentage, 500 passes and 501 does not.
it.each([
  ['5 %', percent(500), []],
  ['more than 5 %', percent(501), ['discountTooHigh']],
  ['5 % as an amount', off(2500), []],
  ['a larger amount', off(2501), ['discountTooHigh']],
])('lets a member whose role gives 5 % at most take off %s', (_, discount, issues) => {
  const cart = after(addCable, (cart) => setDiscount(cart, discount));
  // Only the limit is lowered; the right to give discounts stays, or the result would be
  // `discountNotAllowed`.
  expect(kinds(cart, { ...everything, highestDiscount: 500 })).toEqual(issues);
});

it('counts a typed price as a discount, but for whoever may set prices', () => {
  const typed = (price: number) => (cart: Cart) => setPrice(cart, 'part:cable:retail', price);
  // The limit is 10 % in each call, so only `maySetPrices` and the steps vary.
  const kindsFor = (maySetPrices: boolean, ...steps: Step[]) =>
    kinds(after(addCable, ...steps), { ...everything, highestDiscount: 1000, maySetPrices });
  // 45_000 instead of 50_000 is exactly 10 % off, which is the most allowed.
  expect(kindsFor(false, typed(45_000))).toEqual([]);
  expect(kindsFor(false, typed(44_999))).toEqual(['discountTooHigh']);
  // Each reduction alone keeps to the limit, but they add up: 5_000 by the typed price and 4_500
  // by the discount make 9_500 of 50_000, or 19 %.
  expect(kindsFor(false, typed(45_000), (cart) => setDiscount(cart, percent(1000)))).toEqual([
    'discountTooHigh',
  ]);
  // Whoever may set prices has typed prices left out of the sum, so even 100 instead of 50_000
  // passes.
  expect(kindsFor(true, typed(100))).toEqual([]);
});

it('puts a part that was added at two tiers into one line, but leaves prices that were typed', () => {
  const cart = after(
    addCable,
    addCover,
    (cart) => setPrice(cart, 'part:cover:retail', 90_000),
    (cart) => setTier(cart, 'semi_wholesale'),
    addCable,
    addCover,
  );
  // The first cable moves to the new tier along with the cart, so the second one joins its line at
  // 45_000. The cover with a typed price keeps its key and its 90_000. The next cover gets a line
  // of its own at 100_000, because it has no semi-wholesale price.
  expect(cart.lines.map((line) => [line.key, line.qty, priceOf(line)])).toEqual([
    ['part:cable:semi_wholesale', 2, 45_000],
    ['part:cover:retail', 1, 90_000],
    ['part:cover:semi_wholesale', 1, 100_000],
  ]);
});

it('gives the price that was typed for one piece to no others, whatever the tier', () => {
  // Two cables are added at semi-wholesale and a third after the return to retail. All three must
  // end in one line at the retail price, beside the piece at 10_000.
  const addNextTo = [addCable, addCable, (cart: Cart) => setTier(cart, 'retail'), addCable];
  const special: Step = (cart) => setPrice(cart, 'part:cable:retail', 10_000);
  const cart = after(addCable, special, (cart) => setTier(cart, 'semi_wholesale'), ...addNextTo);
  expect(cart.lines.map((line) => [line.qty, priceOf(line)])).toEqual([
    [1, 10_000],
    [3, 50_000],
  ]);
  // Both lines end at retail with the same part, so their keys could clash. Steps find a line by
  // its key, and with a shared one they could not tell the two apart.
  expect(new Set(cart.lines.map(({ key }) => key)).size).toBe(2);
});

it('begins anew for the next customer once the last line is taken out', () => {
  // Sets the customer, discount, cash, credit and tier, so that anything carried over to the next
  // cart would show.
  const former = after(
    addCable,
    (cart) => setCustomer(cart, amel),
    (cart) => setDiscount(cart, percent(500)),
    (cart) => setCashReceived(cart, 200_000),
    toggleCredit,
    (cart) => setTier(cart, 'wholesale'),
  );
  const cart = removeLine(former, former.lines[0]!.key);
  // Only the tier stays. The new id is not known beforehand, so it is taken from the result, and
  // the next check makes sure that it really changed.
  expect(cart).toEqual({ ...emptyCart(cart.id, 'DZD', 'wholesale') });
  expect(cart.id).not.toBe(former.id);
});

it('knows how many are left beside those in the cart, and never runs out of what nobody counts', () => {
  const cart = after(addCover);
  // Of the 2 covers that can be sold, 1 is in the cart already: one more fits, two more do not.
  expect([1, 2].map((qty) => hasStockFor(cart, cover, qty))).toEqual([true, false]);
  // Even with 99 in the cart there is room for another, as the service has `trackStock` off.
  expect(hasStockFor(setQuantity(addPart(cart, service), 'part:service:retail', 99), service)).toBe(true);
});

it('sells what has arrived since the part came into the cart', () => {
  // The third cover comes with newer stock figures, 9 with 1 reserved. The cart must take these
  // over: 3 pieces fit into 8, but not into the former 2.
  const cart = after(addCover, addCover, (cart) => addPart(cart, { ...cover, qtyCache: 9 }));
  expect(cartIssues(cart, { ...everything, allowsNegativeStock: false })).toEqual([]);
});

it('follows the total with the way to pay that has no sum of its own', () => {
  const byCard: Step = (cart) => setMethodAmount(cart, 'card_tpe', 20_000);
  // The card keeps its typed 20_000, and cash first takes the other 30_000. Adding the cover
  // raises the total from 50_000 to 150_000, and the whole increase goes to cash, which ends at
  // 130_000.
  const cart = after(addCable, pay('card_tpe'), byCard, pay('cash'), addCover);
  expect(cart.tender.amounts).toEqual([
    { method: 'card_tpe', amount: 20_000 },
    { method: 'cash', amount: 130_000 },
  ]);
});
