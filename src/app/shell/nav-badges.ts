import { service } from '#core/providers/index.ts';
import { navActiveCaseCountProvider } from '#features/cases/data/lists/active-cases.ts';
import { lowStockCountProvider } from '#features/parts/data/stock/low-stock.ts';
import type { DestinationKey } from '../routes/destinations.ts';

/** The counts beside the destinations of the navigation. */
export const navBadgesProvider = service(
  'navBadges',
  (ref): Partial<Record<DestinationKey, number | undefined>> => ({
    cases: ref.watch(navActiveCaseCountProvider).data,
    parts: ref.watch(lowStockCountProvider).data,
  }),
  { whileWatched: true },
);
