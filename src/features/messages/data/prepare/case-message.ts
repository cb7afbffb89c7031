import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { ApiError } from '#core/api/api-error.ts';
import { url } from '#core/api/url.ts';
import { currentSessionProvider } from '#core/auth/session.ts';
import type { MessageEvent } from '#core/codes/contacts.ts';
import { asObject, required } from '#core/data/json-fields.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { family, liveBy, service } from '#core/providers/index.ts';
import { trackingOriginProvider } from '#core/shop/tracking-link.ts';
import { clockProvider } from '#core/time/clock.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import type { MessageShop } from './message-values.ts';
import { prepareMessage, type RenderOnServer } from './prepare-message.ts';

/** How long to wait for the server. At the counter, a message without a link is better than a long wait. */
const PATIENCE_MS = 8000;

const messageShopProvider = service('messageShop', (ref): MessageShop | undefined => {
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

/**
 * The message that the shop would send to the customer of a repair now. It follows the repair: a colleague may change the price
 * while somebody reads it.
 *
 *     const message = useWatch(caseMessageProvider({ caseId, event: 'ready_for_pickup' }));
 */
export const caseMessageProvider = family(({ caseId, event }: { caseId: string; event: MessageEvent }) =>
  liveBy('caseMessage', messageShopProvider, undefined, (ref, shop) => {
    const render = renderOnServer(ref.read(apiClientProvider));
    const now = ref.read(clockProvider);
    return ref
      .watch(appDatabaseProvider)
      .watch((read) => prepareMessage(read, shop, { caseId, event, now: now() }, render));
  }),
);

function renderOnServer(api: ApiClient): RenderOnServer {
  return async ({ caseId, event, channel, language }) => {
    try {
      const body = await api.call({
        method: 'POST',
        path: url`/api/v1/cases/${caseId}/messages/prepare`,
        body: { event, channel, locale: language },
        timeout: PATIENCE_MS,
        once: true,
        read: (answer) => required(asObject(answer), 'body', 'text'),
      });
      return body.trim() ? body : undefined;
    } catch (error) {
      if (error instanceof ApiError) return undefined;
      throw error;
    }
  };
}
