import { service } from '#core/providers/index.ts';
import { clockProvider } from '#core/time/clock.ts';
import { nowProvider } from '#core/time/now.ts';
import { type PeriodPreset, periodBounds, periodOf, refreshPeriod } from '#core/time/period.ts';
import { memberState } from './member-state.ts';
import { type OfShop, viewerProvider } from './viewer.ts';

/** Some days of a shop, or of some of its branches. */
export interface ShopDays extends OfShop {
  readonly start: number;
  readonly end: number;
}

/**
 * The days that a list shows: the `period` that its page picks, which stays until another member takes over, and the `days` that
 * it comes to now, as the list's owner. At midnight, "today" is the next day.
 *
 *     export const { period: expensesPeriodProvider, days: expenseDaysProvider } = listedDays('expenses', 'thisMonth');
 */
export function listedDays(name: string, preset: PeriodPreset) {
  const period = memberState(`${name}Period`, (ref) => periodOf(preset, ref.read(clockProvider)()));
  const days = service(
    `${name}Days`,
    (ref): ShopDays | undefined => {
      const viewer = ref.watch(viewerProvider);
      const listed = refreshPeriod(ref.watch(period), ref.watch(nowProvider));
      return viewer && { tenantId: viewer.tenantId, branchIds: viewer.branchIds, ...periodBounds(listed) };
    },
    { whileWatched: true },
  );
  return { period, days };
}
