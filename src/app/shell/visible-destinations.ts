/*
 * Derives from the member's permissions and the shop's settings what the navigation may offer.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { service } from '#core/providers/index.ts';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { destinations, isDestinationVisible } from '../routes/destinations.ts';

/** The destinations that the navigation shows to the signed-in member. */
export const visibleDestinationsProvider = service('visibleDestinations', (ref) => {
  // Both sources are watched, so a change to either filters the list again. The order of
  // `destinations` is kept.
  const held = ref.watch(currentPermissionsProvider);
  const settings = ref.watch(tenantSettingsProvider);
  return destinations.filter((destination) => isDestinationVisible(destination, held, settings));
});

/**
 * Tells whether the member may start a case; the `newCase` shortcut checks it before it opens the
 * page.
 */
export const mayCreateCasesProvider = service('mayCreateCases', (ref) =>
  ref.watch(currentPermissionsProvider).has('cases.create'),
);
