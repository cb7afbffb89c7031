import { apiBaseUrlProvider } from '#core/api/api-client-provider.ts';
import { url } from '#core/api/url.ts';
import { service } from '#core/providers/index.ts';
import { setting } from './tenant-settings.ts';

/** Where customers follow their repairs. */
export const trackingOriginProvider = service(
  'trackingOrigin',
  (ref) => new URL(ref.watch(apiBaseUrlProvider)).origin,
);

export const trackingSetting = setting('tracking.enabled', true);

/** The page on which the customer of a repair sees how far it is. */
export function trackingLink(origin: string, token: string): string {
  return origin + url`/t/${token}`;
}
