/*
 * Takes the shop's name, locale and id from the tenant of the current session and adds its time
 * zone and tracking origin. Without a session or a tenant the result is undefined, and neither of
 * those two is watched.
 */
import { currentSessionProvider } from '#core/auth/session.ts';
import { service } from '#core/providers/index.ts';
import { trackingOriginProvider } from '#core/shop/tracking-link.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import type { MessageShop } from './message-values.ts';

/** The signed-in shop, as messages to customers name it. */
export const messageShopProvider = service('messageShop', (ref): MessageShop | undefined => {
  const tenant = ref.watch(currentSessionProvider)?.tenant;
  return (
    tenant && {
      tenantId: tenant.id,
      name: tenant.name,
      locale: tenant.locale,
      zone: ref.watch(shopZoneProvider),
      trackingOrigin: ref.watch(trackingOriginProvider),
    }
  );
});
