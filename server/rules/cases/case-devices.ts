import { shownReference } from '#core/codes/case-reference.ts';
import { isGivenUp } from '#core/codes/cases.ts';
import { groupBy } from '#core/data/group-by.ts';
import { readTexts } from '#core/data/json.ts';
import { notDeleted } from '#core/db/conditions.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { commonProblems } from '#core/db/tables/common-problems.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import type { WireRow } from '#core/sync/wire.ts';
import { canStillBePriced } from '#features/cases/data/index.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { Step } from '../../sync/apply-operation.ts';
import { Conflict } from '../../sync/conflict.ts';
import { madeAtOf } from '../../sync/server-time.ts';
import { type Rule, through } from '../settle.ts';

type Device = Row<typeof caseItems>;

/** What happens when a device is added to a repair, changed or removed. */
export const deviceStep: Step = async (shop, operation, _, before) => {
  const { op, entity_id: id, changes } = operation;
  const device = (await shop.read(caseItems, id))!;
  if (op === 'delete') await refuseToTakeOut(shop, device);
  if (before) await refuseBygone(shop, device, changes);
  if (before) refuseSecondAnswer(before as Device, device);
  if (op === 'create') {
    await refuseTooLate(shop, device);
    // The intake shows the most frequent problems first.
    const known = await shop.find(commonProblems, sql`id IN ${readTexts(device.reportedProblemIds)}`);
    for (const problem of known) {
      await shop.update(commonProblems, problem.id, { usageCount: problem.usageCount + 1 });
    }
    await giveFreeNumber(shop, device);
  }
  const wasGivenUp = before !== undefined && isGivenUp((before as Device).decision);
  if (isGivenUp(device.decision) && !wasGivenUp && !('decision_at' in changes)) {
    await shop.update(caseItems, id, { decisionAt: madeAtOf(operation, shop) });
  }
};

/**
 * Refuses to remove a device once work on its visit has begun, a part was built in, or it is the last one. Two members
 * may each have removed another device.
 */
async function refuseToTakeOut(shop: ShopWriter, { id, caseId, cycle }: Device): Promise<void> {
  const repair = await shop.read(cases, caseId);
  if (repair && (repair.status !== 'pending' || cycle < repair.currentCycle))
    throw new Conflict('items_locked');
  const parts = await shop.find(caseParts, sql`case_item_id = ${id}`);
  if (parts.some(({ state }) => state === 'used')) throw new Conflict('item_has_used_parts');
  // These parts were planned by somebody who had not heard that the device was removed.
  for (const part of parts) await shop.delete(caseParts, part.id);
  const left = await countRows(
    shop.tx,
    sql`${caseItems} WHERE case_id = ${caseId} AND cycle = ${cycle} AND ${notDeleted()}`,
  );
  if (left === 0) throw new Conflict('last_item');
}

/** Refuses a device that arrives late, after the customer has already answered to the prices of the others. */
async function refuseTooLate(shop: ShopWriter, { caseId, cycle, reopenedFromItemId }: Device): Promise<void> {
  const repair = await shop.read(cases, caseId);
  if (repair && repair.deletedAt !== null) throw new Conflict('entity_deleted');
  if (!repair || reopenedFromItemId !== null) return;
  if (cycle < repair.currentCycle || !canStillBePriced(repair.status)) throw new Conflict('items_locked');
}

/** Columns that describe the progress of one visit. A device that comes back gets a new row for its next visit. */
const steps = ['diagnosis', 'proposed_price', 'decision', 'returned_at'];

/** Refuses a late change to an earlier visit, because it would move the repair's current visit on. */
async function refuseBygone(shop: ShopWriter, { caseId, cycle }: Device, changes: WireRow): Promise<void> {
  if (!steps.some((name) => name in changes)) return;
  const repair = await shop.read(cases, caseId);
  if (repair && cycle < repair.currentCycle) throw new Conflict('stale_status');
}

/**
 * Refuses an answer that contradicts an earlier one: two members may have heard different things from the customer, or
 * one has found that the device cannot be repaired. The second member has to settle that.
 */
function refuseSecondAnswer(before: Device, after: Device): void {
  const isAnswer = ({ decision }: Device) => decision === 'accepted' || decision === 'refused';
  const isSame = before.decision === after.decision && before.agreedPrice === after.agreedPrice;
  const isSettled = isAnswer(before) || before.decision === 'not_repairable';
  if (isSettled && isAnswer(after) && !isSame) throw new Conflict('item_decision_locked');
  // An accepted repair cannot be given up, and a settled device gets no other price, unless the customer is asked again.
  const isGivenUp = before.decision === 'accepted' && after.decision === 'not_repairable';
  const isPricedAnew =
    isSettled &&
    before.decision === after.decision &&
    after.proposedPrice !== null &&
    before.proposedPrice !== after.proposedPrice;
  if (isGivenUp || isPricedAnew) throw new Conflict('item_decision_locked');
}

/**
 * Gives a device the next free number if another member has used the same one, so that no two labels are alike. The repair may
 * have got another number, too.
 */
async function giveFreeNumber(shop: ShopWriter, device: Device): Promise<void> {
  const { id, caseId, cycle, itemIndex } = device;
  const others = await shop.tx.all(
    sql`SELECT item_index FROM ${caseItems} WHERE case_id = ${caseId} AND cycle = ${cycle} AND id <> ${id}`,
    pick(caseItems, 'itemIndex'),
  );
  const taken = others.map((other) => other.itemIndex);
  const free = taken.includes(itemIndex) ? Math.max(...taken) + 1 : itemIndex;
  const { reference } = (await shop.read(cases, caseId))!;
  const labelCode = `${shownReference(reference, cycle)}-${free}`;
  await shop.updateIfChanged(caseItems, device, { itemIndex: free, labelCode });
}

/** The price offer that the customer has accepted for each device. */
export const agreedVersions: Rule = {
  follows: [through(quoteVersions, 'caseItemId'), through(caseItems, 'id')],
  async bringUpToDate(shop, ids) {
    const accepted = groupBy(
      await shop.find(quoteVersions, sql`case_item_id IN ${ids} AND status = 'accepted'`),
      ({ caseItemId }) => caseItemId,
    );
    for (const device of await shop.find(caseItems, sql`id IN ${ids}`)) {
      const [last] = (accepted.get(device.id) ?? []).sort((a, b) => b.version - a.version);
      const agreedQuoteVersionId = device.decision === 'accepted' ? (last?.id ?? null) : null;
      await shop.updateIfChanged(caseItems, device, { agreedQuoteVersionId });
    }
  },
};
