/*
 * Tests the check and the stored draft of a purchase. Each check case lays a few changed fields
 * over one complete purchase and compares the names of the fields that then have a problem. The
 * draft case saves that same purchase through one started store and loads it through another.
 */
import { expect, it } from 'vitest';
import { testDraftStore } from '#core/shop/test-draft-store.ts';
import { checkPurchase, emptyPurchase, purchaseDraft, type TypedPurchase } from './typed-purchase.ts';

/**
 * Passes the check as it stands, so the problems of a case come from the fields it overrides. The
 * model stays empty, since the brand alone is enough.
 */
const filled: TypedPurchase = {
  ...emptyPurchase(),
  deviceCategoryId: 'phone',
  brand: 'Samsung',
  serialImei: '35 693803 564380 9',
  condition: ['dent'],
  checks: { touch: 'ok' },
  purchasePrice: 2_000_000,
  sellerName: 'Omar',
  sellerIdNumber: '1098',
  idPhotos: [{ id: 'photo', bytes: new Uint8Array([1, 2]), mime: 'image/jpeg' }],
  signature: [[{ x: 1, y: 2 }]],
  isConfirmed: true,
};

/**
 * Names come out in the order in which checkPurchase lists its fields, and toEqual compares that
 * order too.
 */
const problemsOf = (purchase: Partial<TypedPurchase>) =>
  Object.entries(checkPurchase({ ...filled, ...purchase })).flatMap(([field, problem]) =>
    problem ? [field] : [],
  );

// Some values sit just below a limit: 'O ' trims to 1 character where 2 are needed, and '109' has
// 3 where 4 are needed.
it.each<[Partial<TypedPurchase>, string[]]>([
  [{}, []],
  [{ brand: ' ' }, ['model']],
  [{ purchasePrice: 0 }, ['purchasePrice']],
  [{ purchasePrice: 'invalid', askingPrice: 'invalid' }, ['purchasePrice', 'askingPrice']],
  [{ sellerPhone: '12' }, ['sellerPhone']],
  [{ sellerName: 'O ', sellerIdNumber: '109' }, ['sellerName', 'sellerIdNumber']],
  [
    emptyPurchase(),
    [
      'model',
      'serialImei',
      'purchasePrice',
      'sellerName',
      'sellerIdNumber',
      'idPhotos',
      'signature',
      'isConfirmed',
    ],
  ],
])('buys nothing without what the law and the till ask for: %j', (purchase, problems) => {
  expect(problemsOf(purchase)).toEqual(problems);
});

it('finds a purchase again after a reload, with the papers of its seller', async () => {
  // Starting the store twice stands for the reload: the second start has to find what the first
  // one saved.
  const device = testDraftStore(purchaseDraft);
  await device.start().save(filled);
  expect(await device.start().load()).toEqual(filled);
});
