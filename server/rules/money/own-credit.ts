import { closedStatuses } from '#core/codes/cases.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { listOwnCredit, takenFrom } from '#features/payments/data/index.ts';
import { type Rule, through } from '../settle.ts';

/**
 * Pays the debt for a closed repair with what its other payments have left as credit: they get back the share that they had released,
 * so that each can still be corrected by itself.
 */
export const ownCreditPays: Rule = {
  follows: [
    through(cases, 'id'),
    { table: payments, concerned: (ids) => owedByPayersOf(sql`${ids}`) },
    // What another repair gives back can be what was missing here.
    {
      table: paymentAllocations,
      concerned: (ids) =>
        owedByPayersOf(sql`(SELECT payment_id FROM ${paymentAllocations} WHERE id IN ${ids})`),
    },
  ],
  async bringUpToDate(shop, ids) {
    const isOwing = sql`id IN ${ids} AND balance > 0 AND status IN ${closedStatuses}`;
    for (const repair of await shop.find(cases, isOwing)) {
      const { id: caseId, branchId, balance } = repair;
      for (const { paymentId, amount } of takenFrom(await listOwnCredit(shop.tx, repair), balance)) {
        const back = { paymentId, caseId, branchId, amount } as const;
        await shop.create(paymentAllocations, { ...back, kind: 'release_to_credit' });
      }
    }
  },
};

function owedByPayersOf(paymentIds: Sql): Sql {
  return sql`SELECT id FROM ${cases} WHERE balance > 0
              AND customer_id IN (SELECT customer_id FROM ${payments} WHERE id IN ${paymentIds})`;
}
