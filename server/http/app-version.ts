/*
 * Stops a call with 426 before its handler runs if the app must be updated, and otherwise lets it
 * through, with a header on the answer if an update is recommended.
 */
import type { MiddlewareHandler } from 'hono';
import { Refusal } from './refusal.ts';

/** What the server tells a device about the version of its app. */
export type AppUpdate =
  | { readonly kind: 'none' | 'recommended' }
  | { readonly kind: 'required'; readonly minVersion: string; readonly downloadUrl: string };

export function checkAppVersion(appUpdate: () => AppUpdate): MiddlewareHandler {
  return async (c, next) => {
    // Asked for each call, so a change takes effect at once.
    const update = appUpdate();
    if (update.kind === 'required') {
      const meta = { min_version: update.minVersion, download_url: update.downloadUrl };
      throw new Refusal(426, 'app_update_required', { meta });
    }
    await next();
    if (update.kind === 'recommended') c.header('X-App-Update', 'recommended');
  };
}
