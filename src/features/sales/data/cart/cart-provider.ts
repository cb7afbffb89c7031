import { currentPermissionsProvider, highestDiscountProvider } from '#core/auth/session.ts';
import { newId } from '#core/data/new-id.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import { type StateProvider, service, state } from '#core/providers/index.ts';
import { shopContextProvider } from '#core/shop/shop-context.ts';
import { allowNegativeStockSetting, defaultTierSetting } from '../sales-settings.ts';
import { type Cart, emptyCart, setTier } from './cart.ts';
import type { CartRules } from './cart-issues.ts';

export const cartRulesProvider = service('cartRules', (ref): CartRules => {
  const may = ref.watch(currentPermissionsProvider);
  return {
    mayUsePriceTiers: may.has('sales.use_price_tiers'),
    mayApplyDiscounts: may.has('discounts.apply'),
    highestDiscount: ref.watch(highestDiscountProvider),
    maySetPrices: may.has('cases.set_price'),
    maySellOnCredit: may.has('sales.on_credit'),
    allowsNegativeStock: ref.watch(allowNegativeStockSetting),
  };
});

/** Changes when another member or another branch takes over the device. Then the cart starts empty. */
const sellerProvider = service('seller', (ref) => {
  const shop = ref.watch(shopContextProvider);
  return shop && [shop.tenantId, shop.userId, shop.branchId].join(' ');
});

/** The price tier that new carts start with. */
const usualTierProvider = service('usualTier', (ref) =>
  ref.watch(cartRulesProvider).mayUsePriceTiers ? ref.watch(defaultTierSetting) : 'retail',
);

/** The cart of the counter. It is kept while other pages are open and while the app is locked. */
export const cartProvider: StateProvider<Cart> = state('cart', (ref) => {
  ref.watch(sellerProvider);
  // The settings may arrive after the page has opened. They only change the tier of an empty cart.
  ref.listen(usualTierProvider, (tier) => {
    ref.set(cartProvider, (cart) => (cart.lines.length === 0 ? setTier(cart, tier) : cart));
  });
  return emptyCart(newId(), ref.read(shopCurrencyProvider), ref.read(usualTierProvider));
});
