import { service } from '#core/providers/index.ts';
import { clockProvider } from '#core/time/clock.ts';
import { nowProvider } from '#core/time/now.ts';
import { type PeriodPreset, periodBounds, periodOf, refreshPeriod } from '#core/time/period.ts';
import { memberState } from './member-state.ts';
import { type OfShop, viewerProvider } from './viewer.ts';

/** A period in a shop, or in some of its branches. */
export interface ShopDays extends OfShop {
  readonly start: number;
  readonly end: number;
}

/**
 * The period that a list's page picks, and the days that it covers now. The choice lasts until another member takes over. At
 * midnight, "today" moves on.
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
