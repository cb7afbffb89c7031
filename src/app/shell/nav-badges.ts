import { service } from '#core/providers/index.ts';
import type { DestinationKey } from '../routes/destinations.ts';

// Each feature gives its own count; until it does, its destination has no badge.

export const navActiveCaseCountProvider = service('navActiveCaseCount', (): number | undefined => undefined);

export const lowStockCountProvider = service('lowStockCount', (): number | undefined => undefined);

/** The counts that the navigation shows on its destinations. */
export const navBadgesProvider = service(
  'navBadges',
  (ref): Partial<Record<DestinationKey, number | undefined>> => ({
    cases: ref.watch(navActiveCaseCountProvider),
    parts: ref.watch(lowStockCountProvider),
  }),
  { whileWatched: true },
);
