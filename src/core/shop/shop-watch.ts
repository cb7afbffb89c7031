import { currentSessionProvider } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { sameValue } from '#core/data/same-value.ts';
import { service } from '#core/providers/index.ts';
import { shopCurrencySetting, shopNameSetting } from './shop-contact.ts';
import { shopIdentityProvider } from './shop-identity.ts';
import { tenantSettingsProvider } from './tenant-settings.ts';

/** Copies the shop's new name and currency into the session as soon as the sync brings them, for all pages and papers. */
export const shopWatchProvider = service('shopWatch', (ref) => {
  const follow = () => {
    const settings = ref.read(tenantSettingsProvider);
    const session = ref.read(currentSessionProvider);
    if (!session) return;
    const { tenant } = session;
    const name = shopNameSetting.of(settings) ?? tenant.name;
    const currency = shopCurrencySetting.of(settings) ?? tenant.currency;
    if (sameValue({ ...tenant, name, currency }, tenant)) return;
    void ref
      .read(sessionActionsProvider)
      .updateShop(session, { name, currency })
      .catch(() => {});
  };
  ref.listen(tenantSettingsProvider, follow);
  // Whom this device lets in without the server begins with what the shop was called when they last signed in.
  ref.listen(currentSessionProvider, follow);
  follow();
  // Papers don't wait for the server, so it is asked before anybody prints.
  ref.listen(shopIdentityProvider, () => {});
});
