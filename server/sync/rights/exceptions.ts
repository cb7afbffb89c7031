import { caseStatuses } from '#core/codes/cases.ts';
import { objectOf } from '#core/data/json-values.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import type { ReferenceSequence } from '#core/sync/references.ts';
import { type CaseCommand, debtRestrictedSetting, findCaseTransition } from '#features/cases/data/index.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import type { PushOperation } from '../operation.ts';
import { isSetAside } from '../reference-ranges.ts';
import type { Asked, Change } from './asked.ts';
import { withinHighestDiscount } from './sums.ts';

// What lets a change through though nobody behind it has the right, or asks for another one.

/** Everybody may take back what they wrote to the team. */
export function isOwnRow({ before, writers }: Change): boolean {
  return typeof before?.createdBy === 'string' && writers.userIds.includes(before.createdBy);
}

/** The customer said yes to a price that the device was offered at, perhaps before somebody offered another. */
export async function wasOffered({ shop, before }: Change, price?: SqlValue): Promise<boolean> {
  const device = before as Row<typeof caseItems> | undefined;
  if (!device || price === null || price === device.proposedPrice) return device !== undefined;
  const offers = sql`${quoteVersions} WHERE case_item_id = ${device.id} AND amount = ${Number(price)}`;
  return (await countRows(shop.tx, offers)) > 0;
}

/** Only another price takes back what the customer has answered. */
export function keepsAnswer({ before }: Change, decision?: SqlValue): boolean {
  const { decision: answer } = before as Row<typeof caseItems>;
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
  unless: async ({ shop, operation }) =>
    objectOf(operation.meta?.handover).leave_debt !== true ||
    !debtRestrictedSetting.of(await readTenantSettings(shop.tx, shop.tenantId)),
};

/** Numbers follow each other over all devices: each gives out those that the server has set aside. */
export function reserved(sequence: ReferenceSequence): Asked {
  return {
    who: 'nobody',
    unless: ({ shop }, number) => isSetAside(shop.tx, shop.tenantId, sequence, String(number)),
  };
}

/** A role can leave some steps to others. A diagnosis counts in any case, whoever goes on with it. */
export const toOwnStatuses: Asked = {
  who: 'nobody',
  unless: ({ writers: { statusTargets }, operation }, status) =>
    !statusTargets ||
    statusTargets.some((target) => target === status) ||
    commandOf(operation) === 'SaveDiagnosis',
  code: 'permission_denied',
};

export const givesDiscounts: Asked = { who: ['discounts.apply'], also: withinHighestDiscount };

/** The step that moves a repair. One that leads nowhere is refused as such, whoever tries it. */
export function commandOf({ changes, meta }: PushOperation): CaseCommand {
  const [from, to] = [meta?.from, changes.status];
  const found = caseStatuses.has(from) && caseStatuses.has(to) && findCaseTransition(from, to);
  if (found && found.kind === 'direct') return found.transition.command;
  // Only these are also offered to members who move no repair otherwise.
  if (to === 'cancelled') return 'CancelCase';
  return to === 'pending' ? 'ReopenCase' : 'TransitionCaseStatus';
}
