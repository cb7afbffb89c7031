import { currentSessionProvider } from '#core/auth/session.ts';
import { textOf } from '#core/data/json-values.ts';
import { type Live, type LiveProvider, service } from '#core/providers/index.ts';
import { shopIdentityProvider } from '#core/shop/shop-identity.ts';
import { shopPhonesSetting } from '#core/shop/shop-phones.ts';
import { setting } from '#core/shop/tenant-settings.ts';
import { wholePhone } from './customer-phone.ts';
import type { DocumentShop } from './shared-blocks.ts';

const emailSetting = setting('shop.email', (stored) => textOf(stored)?.trim() || undefined);

/** The signed-in shop as its documents show it: `await container.load(documentShopProvider)`. */
export const documentShopProvider: LiveProvider<DocumentShop> = service(
  'documentShop',
  (ref): Live<DocumentShop> => {
    const name = ref.watch(currentSessionProvider)?.tenant.name ?? '';
    const phones = ref.watch(shopPhonesSetting).map(wholePhone);
    const email = ref.watch(emailSetting);
    const { data: identity } = ref.watch(shopIdentityProvider);
    return identity ? { status: 'data', data: { name, phones, email, ...identity } } : { status: 'loading' };
  },
);
