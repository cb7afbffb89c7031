import type { NewPurchase } from '../data/buying/buy-device.ts';

/** A purchase for tests. Without further facts, somebody sells a phone for 20,000 DA. */
export function somePurchase(facts: Partial<NewPurchase> & Pick<NewPurchase, 'id'>): NewPurchase {
  return {
    deviceCategoryId: null,
    brand: 'Samsung',
    model: 'Galaxy A54',
    color: '',
    storage: '',
    serialImei: '35 693803 564380 9',
    condition: [],
    checks: {},
    purchasePrice: 2_000_000,
    askingPrice: 2_800_000,
    currency: 'DZD',
    note: '',
    sellerName: 'Omar Belkacem',
    sellerPhone: '0661 23 45 67',
    sellerIdType: 'national_id',
    sellerIdNumber: '109 876 543',
    papers: [],
    ...facts,
  };
}
