import { sumOf } from '#core/data/group-by.ts';
import { objectOf } from '#core/data/json-values.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { percentOf } from '#core/money/percent.ts';
import { debtRestrictedSetting } from '#core/shop/debts-restricted.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { MOST_OPERATIONS } from '../push/choose-batch.ts';
import type { Asked, Change } from './asked.ts';
import { isDiagnosis } from './kinds.ts';

// What lets a change through though nobody behind it has the right, or asks for another one.

/** Everybody may take back what they wrote to the team. */
export function isOwnRow({ before, writers }: Change): boolean {
  return typeof before?.createdBy === 'string' && writers.userIds.includes(before.createdBy);
}

/** The customer said yes to a price that the device was offered at, perhaps before somebody offered another. */
export async function wasOffered({ read, before }: Change, price?: SqlValue): Promise<boolean> {
  const device = before as Row<typeof caseItems> | undefined;
  if (!device || price === null || price === device.proposedPrice) return device !== undefined;
  const offers = sql`${quoteVersions} WHERE case_item_id = ${device.id} AND amount = ${Number(price)}`;
  return (await countRows(read, offers)) > 0;
}

/** Only another price takes back what the customer has answered. */
export function keepsAnswer({ before }: Change, decision?: SqlValue): boolean {
  const answer = (before as Row<typeof caseItems> | undefined)?.decision;
  return decision !== 'pending' || (answer !== 'accepted' && answer !== 'refused');
}

/** A draft that was printed or shown to the customer counts as sent, whoever did it. */
export function isSentQuote({ values, operation: { meta }, writers }: Change): boolean {
  return meta?.action === 'sent' && Object.keys(values).join() === 'status' && writers.may('quotes.view');
}

/** Cancelling a repair leaves the customer a credit, unless the money goes back at once. */
export const refundsWithCare: Asked = {
  who: ['payments.refund'],
  unless: ({ operation }) => objectOf(operation.meta?.cancel).payment_handling !== 'refund',
};

/** A shop can leave it to some to hand out what is not paid. */
export const leavesDebts: Asked = {
  who: ['cases.close_with_debt'],
  unless: async ({ read, operation, before }) =>
    objectOf(operation.meta?.handover).leave_debt !== true ||
    !debtRestrictedSetting.of(await readTenantSettings(read, before?.tenantId ?? '')),
};

/** What the customer does not pay at once. */
export const sellsOnCredit: Asked = {
  who: ['sales.on_credit'],
  unless({ operation, action, values: { total = 0 } }) {
    // What fills more than one batch brings its payments with the next.
    if (action.length >= MOST_OPERATIONS) return true;
    const paid = action.filter(
      ({ entity, op, changes }) =>
        entity === payments.name && op === 'create' && changes.sale_id === operation.entity_id,
    );
    return sumOf(paid, ({ changes }) => Number(changes.amount)) >= Number(total);
  },
};

/** A role can leave some steps to others. A diagnosis counts in any case, whoever goes on with it. */
export const toOwnStatuses: Asked = {
  who: 'nobody',
  unless: (change, status) => {
    const { statusTargets } = change.writers;
    return !statusTargets || statusTargets.some((target) => target === status) || isDiagnosis(change);
  },
  code: 'permission_denied',
};

/** No discount is higher than the role of whoever gives it allows. */
const withinHighestDiscount: Asked = {
  who: 'nobody',
  code: 'discount_limit_exceeded',
  unless({ values, writers: { highestDiscount } }) {
    if (highestDiscount === undefined) return true;
    const most = Math.round(highestDiscount * 100);
    if (Number(values.discountPercentBp ?? 0) > most) return false;
    // What a quote comes to is worked out once its lines are there.
    const { subtotal, discountAmount } = values;
    return subtotal === undefined || Number(discountAmount ?? 0) <= percentOf(Number(subtotal), most);
  },
};

export const givesDiscounts: Asked = { who: ['discounts.apply'], also: withinHighestDiscount };
