import type { ShopRules } from '../sync/push.ts';
import { caseTotals } from './cases/case-totals.ts';

/** The shop's arithmetic, and what its members' actions bring about: all that devices leave to the server. */
export const shopRules: ShopRules = {
  rules: [caseTotals],
  steps: {},
};
