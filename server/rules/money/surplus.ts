import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { readSurplus } from '#features/payments/data/index.ts';
import { type Rule, through } from '../settle.ts';

/** Turns what was paid too much for a finished repair into the customer's credit, and a written-off debt that was paid into a paid one. */
export const surplusIsCredit: Rule = {
  follows: [through(cases, 'id')],
  async bringUpToDate(shop, ids) {
    for (const repair of await shop.find(cases, sql`id IN ${ids} AND balance < 0`)) {
      const { id: caseId, branchId } = repair;
      for (const { paymentId, type, amount } of await readSurplus(shop.tx, repair)) {
        const kind = type === 'write_off' ? 'reversal' : 'release_to_credit';
        await shop.create(paymentAllocations, { paymentId, caseId, branchId, amount: -amount, kind });
      }
    }
  },
};
