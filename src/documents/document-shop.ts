/*
 * Gathers the shop's name, contacts and identity into the one object that document headers print.
 * It stays loading until the identity is there, whereas a missing session only leaves the name
 * empty.
 */
import { currentSessionProvider } from '#core/auth/session.ts';
import { type Live, type LiveProvider, service } from '#core/providers/index.ts';
import { shopEmailSetting, shopPhonesSetting } from '#core/shop/shop-contact.ts';
import { shopIdentityProvider } from '#core/shop/shop-identity.ts';
import { wholePhone } from './customer-phone.ts';
import type { DocumentShop } from './shared-blocks.ts';

/** The data of the shop that appears on its documents: `await container.load(documentShopProvider)`. */
export const documentShopProvider: LiveProvider<DocumentShop> = service(
  'documentShop',
  (ref): Live<DocumentShop> => {
    const name = ref.watch(currentSessionProvider)?.tenant.name ?? '';
    const phones = ref.watch(shopPhonesSetting).map(wholePhone);
    const email = ref.watch(shopEmailSetting);
    const { data: identity } = ref.watch(shopIdentityProvider);
    // The identity is spread last, so its fields win over a name, phones or email set before it.
    return identity ? { status: 'data', data: { name, phones, email, ...identity } } : { status: 'loading' };
  },
);
