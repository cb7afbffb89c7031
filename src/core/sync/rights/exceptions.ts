import { sumOf } from '#core/data/group-by.ts';
import { objectOf } from '#core/data/json-values.ts';
import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import { payments } from '#core/db/tables/payments.ts';
import { debtRestrictedSetting } from '#core/shop/debts-restricted.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { MOST_OPERATIONS } from '../push/choose-batch.ts';
import type { Asked, Change } from './asked.ts';
import { isDiagnosis } from './kinds.ts';

// Exceptions that allow a change without the usual right, or require another one.

/** Members may delete their own messages to the team. */
export function isOwnRow({ before, writers }: Change): boolean {
  return typeof before?.createdBy === 'string' && writers.userIds.includes(before.createdBy);
}

/** Whether the change leaves the customer's answer alone. Only a new price sets it back to “pending”. */
export function keepsAnswer({ before }: Change, decision?: SqlValue): boolean {
  const answer = (before as Row<typeof caseItems> | undefined)?.decision;
  return decision !== 'pending' || (answer !== 'accepted' && answer !== 'refused');
}

/** Printing a draft, or showing it to the customer, marks it as sent. Whoever may see quotes may do that. */
export function isSentQuote({ values, operation: { meta }, writers }: Change): boolean {
  return meta?.action === 'sent' && Object.keys(values).join() === 'status' && writers.may('quotes.view');
}

/** A refund needs its own right. Without one, cancelling a repair leaves the customer a credit. */
export const refundsWithCare: Asked = {
  who: ['payments.refund'],
  unless: ({ operation }) => objectOf(operation.meta?.cancel).payment_handling !== 'refund',
};

/** Some shops let only certain members hand over a repair that is not fully paid. */
export const leavesDebts: Asked = {
  who: ['cases.close_with_debt'],
  unless: async ({ read, operation, before }) =>
    objectOf(operation.meta?.handover).leave_debt !== true ||
    !debtRestrictedSetting.of(await readTenantSettings(read, before?.tenantId ?? '')),
};

/** A sale that is not fully paid at once needs its own right. */
export const sellsOnCredit: Asked = {
  who: ['sales.on_credit'],
  unless({ operation, action, values: { total = 0 } }) {
    // An action of this size is sent in several batches, and its payments may come with the next.
    if (action.length >= MOST_OPERATIONS) return true;
    const paid = action.filter(
      ({ entity, op, changes }) =>
        entity === payments.name && op === 'create' && changes.sale_id === operation.entity_id,
    );
    return sumOf(paid, ({ changes }) => Number(changes.amount)) >= Number(total);
  },
};

/** A role can be limited to certain statuses. The limit does not apply to a diagnosis. */
export const toOwnStatuses: Asked = {
  who: 'nobody',
  unless: (change, status) => {
    const { statusTargets } = change.writers;
    return !statusTargets || statusTargets.some((target) => target === status) || isDiagnosis(change);
  },
  code: 'permission_denied',
};
