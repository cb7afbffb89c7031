import { apiBaseUrlProvider } from '#core/api/api-client-provider.ts';
import { url } from '#core/api/url.ts';
import { service } from '#core/providers/index.ts';
import { setting } from './tenant-settings.ts';

/** The website on which customers follow their repairs. */
export const trackingOriginProvider = service(
  'trackingOrigin',
  (ref) => new URL(ref.watch(apiBaseUrlProvider)).origin,
);

export const trackingSetting = setting('tracking.enabled', true);

/** The page on which a customer sees the progress of their repair. */
export function trackingLink(origin: string, token: string): string {
  return origin + url`/t/${token}`;
}
