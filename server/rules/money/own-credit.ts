import { closedStatuses } from '#core/codes/cases.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { payments } from '#core/db/tables/payments.ts';
import { readOwnCredit } from '#features/payments/data/index.ts';
import { type Rule, through } from '../settle.ts';
import { bookPayment } from './book-payment.ts';

/** Pays the debt for a closed repair with the credit that other payments for it have left. */
export const ownCreditPays: Rule = {
  follows: [
    through(cases, 'id'),
    {
      table: payments,
      concerned: (ids) =>
        sql`SELECT id FROM ${cases} WHERE balance > 0
              AND customer_id IN (SELECT customer_id FROM ${payments} WHERE id IN ${ids})`,
    },
  ],
  async bringUpToDate(shop, ids) {
    const isOwing = sql`id IN ${ids} AND balance > 0 AND status IN ${closedStatuses}`;
    for (const repair of await shop.find(cases, isOwing)) {
      const { id: caseId, tenantId, customerId, branchId, currency, balance } = repair;
      const amount = Math.min(balance, await readOwnCredit(shop.tx, repair));
      if (amount === 0) continue;
      // Whoever moved its money last has brought this about.
      const [last] = await shop.find(
        payments,
        sql`id = (
        SELECT id FROM ${payments} WHERE case_id = ${caseId} ORDER BY created_at DESC, id DESC LIMIT 1)`,
      );
      const author = { tenantId, userId: last?.createdBy ?? '', deviceId: last?.originDeviceId ?? '' };
      const type = amount < balance ? 'partial' : 'final';
      const payment = {
        customerId,
        caseId,
        branchId,
        currency,
        amount,
        type,
        method: 'customer_credit',
      } as const;
      await bookPayment(shop, author, payment, [{ caseId, amount, kind: 'credit_applied' }]);
    }
  },
};
