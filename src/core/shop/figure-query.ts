import { withoutSample } from '#core/db/without-sample.ts';
import { shopQuery, shopQueryBy } from './shop-query.ts';

/**
 * A `shopQuery` of figures. It reads as if there were nothing that a new shop tries out: that would count as work and as
 * money.
 *
 *     export const revenueProvider = figureQuery('revenue', undefined, readRevenue, {
 *       needsOneOf: ['reports.financial'],
 *       follows: reportPeriodProvider, // readRevenue(read, viewer, period)
 *     });
 */
export const figureQuery: typeof shopQuery = (name, without, load, options) =>
  shopQuery(name, without, (read, ...asked) => load(withoutSample(read), ...asked), options);

/** A `figureQuery` for whatever the argument says. */
export const figureQueryBy: typeof shopQueryBy = (name, without, load, options) =>
  shopQueryBy(name, without, (read, ...asked) => load(withoutSample(read), ...asked), options);
