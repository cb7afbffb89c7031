import { withoutSample } from '#core/db/without-sample.ts';
import { shopQuery, shopQueryBy } from './shop-query.ts';

/**
 * A `shopQuery` for figures. It ignores the sample data of a new shop, which must not count as work or money.
 *
 *     export const revenueProvider = figureQuery('revenue', undefined, readRevenue, {
 *       needsOneOf: ['reports.financial'],
 *       follows: reportPeriodProvider, // readRevenue(read, viewer, period)
 *     });
 */
export const figureQuery: typeof shopQuery = (name, without, load, options) =>
  shopQuery(name, without, (read, ...asked) => load(withoutSample(read), ...asked), options);

/** A `figureQuery` that takes an argument, like `shopQueryBy`. */
export const figureQueryBy: typeof shopQueryBy = (name, without, load, options) =>
  shopQueryBy(name, without, (read, ...asked) => load(withoutSample(read), ...asked), options);
