import { type CancelReason, type CaseStatus, caseStatuses, isClosedStatus } from '#core/codes/cases.ts';
import { sumOf } from '#core/data/group-by.ts';
import { isJsonObject } from '#core/data/json.ts';
import { objectOf, textOf } from '#core/data/json-values.ts';
import { boolean } from '#core/db/column.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { type Row, type SyncedTable, sqlName } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { readFeeLines } from '#core/money/case-fees.ts';
import { readVisitBill } from '#core/money/visit-bill.ts';
import { canComeBack, isTransitionAllowed, statusTimes, withUsedParts } from '#features/cases/data/index.ts';
import { withPayments } from '#features/payments/data/index.ts';
import { Refusal } from '../../http/refusal.ts';
import { toldDrawer } from '../../money/workplace.ts';
import { operations } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { Step } from '../../sync/apply-operation.ts';
import { Conflict } from '../../sync/conflict.ts';
import { noteChange, outdatedBy } from '../../sync/note-change.ts';
import type { PushOperation } from '../../sync/operation.ts';
import { resendWhole } from '../../sync/resend-whole.ts';
import { madeAtOf } from '../../sync/server-time.ts';
import { giveMoneyBack } from '../money/give-money-back.ts';
import { handOver } from './hand-over.ts';

type Repair = Row<typeof cases>;

/** What happens when a repair changes its status or technician, or is deleted. */
export const caseStep: Step = async (shop, operation, member, before) => {
  const repair = before as Repair | undefined;
  if (!repair) return;
  if (operation.op === 'delete') await refuseIfUsed(shop, repair);
  const { extra_fee_lines: fees, technician_id: technicianId } = operation.changes;
  const isHandedOn = technicianId !== undefined && technicianId !== repair.technicianId;
  // The customer has paid and left, so the fees and the technician of a finished visit cannot change.
  if ((fees !== undefined || isHandedOn) && (await isVisitOver(shop, operation, repair)))
    throw new Conflict('case_closed');
  if (fees !== undefined) await addUpFees(shop, repair.id);
  if (isHandedOn) {
    await resendWhole(shop, cases, [repair.id]);
    // Each cycle keeps its technician, even if somebody else repairs the device the next time.
    const now = (await shop.read(cases, repair.id))!;
    if (now.currentCycleId) {
      await shop.update(caseCycles, now.currentCycleId, { technicianId: now.technicianId });
    }
  }
  if (operation.op !== 'transition') return;
  const from = repair.status;
  const to = operation.changes.status;
  const { cancel } = operation.meta ?? {};
  const told = objectOf(cancel);
  const handsOut = told.payment_handling === 'refund';
  if (from === to) {
    // Another member has already cancelled the repair, and decided what happens to the money.
    if (handsOut) throw new Conflict('stale_status');
    return;
  }
  if (isOfOtherVisit(operation, repair)) throw new Conflict('stale_status');
  // The new visit of a repair that comes back has begun already.
  const comesBack = to === 'pending' && canComeBack({ ...repair, currentCycle: repair.currentCycle - 1 });
  if (!comesBack && !(caseStatuses.has(to) && isTransitionAllowed(from, to)))
    throw new Refusal(422, 'invalid_transition');

  const at = madeAtOf(operation, shop);
  const times = statusTimes(to, at, operation.user_id);
  const version = await shop.update(cases, repair.id, {
    ...times,
    ...(isJsonObject(cancel) && {
      cancelReason: (textOf(cancel.reason) || null) as CancelReason | null,
      cancelNote: textOf(cancel.note) || null,
    }),
  });
  if (comesBack) {
    const change = { rowId: repair.id, changedAt: at, version, deviceId: operation.device_id };
    await noteChange(shop.tx, change, ['currentCycle', ...Object.keys(times)].map(columnOf));
  }
  await noteMove(shop, operation, { repair, from, to, at });
  if (!isClosedStatus(to)) return;
  if (to !== 'cancelled') await handOver(shop, repair.id, at, operation.meta ?? {});
  else if (handsOut) {
    await giveMoneyBack(shop, member, repair, {
      at,
      seenVersion: operation.base_version ?? 0,
      handedOut: isJsonObject(told.money_back) ? told.money_back : undefined,
      drawer: await toldDrawer(shop, member, told),
    });
  }
};

const columnOf = (field: string) => sqlName(field, (cases as SyncedTable).columns[field]);

/**
 * Whether a change was made on another visit than the present one: the repair may have come back by the time that the server
 * hears of it, and have the same status again. Older versions of the app do not say on which.
 */
function isOfOtherVisit({ meta }: PushOperation, { currentCycleId }: Repair): boolean {
  return typeof meta?.cycle_id === 'string' && meta.cycle_id !== currentCycleId;
}

/** Whether the visit is over that a change was made on. */
async function isVisitOver(shop: ShopWriter, operation: PushOperation, repair: Repair): Promise<boolean> {
  const { device_id: deviceId, base_version: knownVersion, meta } = operation;
  if (isClosedStatus(repair.status)) return true;
  const visitId = textOf(meta?.cycle_id);
  if (visitId) return visitId !== repair.currentCycleId && !(await wasGivenUp(shop, visitId, repair.id));
  const change = { deviceId, knownVersion: knownVersion ?? 0, madeAt: madeAtOf(operation, shop) };
  return (await outdatedBy(shop.tx, repair.id, change)).has(columnOf('currentCycle'));
}

/**
 * Whether a visit was refused, and its member has given it up: what they did on it then counts for the present one. While a
 * hand-over is refused, that is still the visit before.
 */
async function wasGivenUp(shop: ShopWriter, visitId: string, caseId: string): Promise<boolean> {
  const refused = sql`${operations} WHERE tenant_id = ${shop.tenantId} AND status IN ('rejected', 'conflict')
    AND operation ->> 'entity_id' IN ${[visitId, caseId]} AND operation ->> 'op' <> 'update'`;
  return !(await shop.read(caseCycles, visitId)) && (await countRows(shop.tx, refused)) === 0;
}

/**
 * Adds up the fees again, because `mergeUnheard` may have added some that the sending device did not know. A device that has not
 * heard of the repair's return also sends those of the last visit, which were billed with that.
 */
async function addUpFees(shop: ShopWriter, caseId: string): Promise<void> {
  const repair = (await shop.read(cases, caseId))!;
  const visits = await shop.find(caseCycles, sql`case_id = ${caseId}`);
  const billed = visits.flatMap(({ bill }) => readVisitBill(bill)?.extras?.feeLines ?? []);
  const sent = readFeeLines(repair.extraFeeLines);
  const fees = sent.filter(({ id }) => billed.every((fee) => fee.id !== id));
  await shop.updateIfChanged(cases, repair, {
    extraFees: sumOf(fees, ({ amount }) => amount),
    ...(fees.length < sent.length && { extraFeeLines: fees.length > 0 ? JSON.stringify(fees) : null }),
  });
}

interface Move {
  readonly repair: Pick<Repair, 'id' | 'currentCycleId' | 'subStatusKey'>;
  readonly from: CaseStatus | null;
  readonly to: CaseStatus;
  readonly at: number;
}

/** Adds an entry to the repair's history. */
export async function noteMove(
  shop: ShopWriter,
  { op_id: syncOpId, user_id: userId, device_id: deviceId, meta }: PushOperation,
  { repair, from, to, at }: Move,
): Promise<void> {
  const { from: _, seen: __, cycle_id: ___, refused_for: ____, note, offline, ...context } = meta ?? {};
  const steps: readonly unknown[] = Object.values(context);
  const step = steps.find(isJsonObject);
  await shop.create(caseStatusHistory, {
    caseId: repair.id,
    caseCycleId: repair.currentCycleId ?? repair.id,
    fromStatus: from,
    toStatus: to,
    note: textOf(note) || textOf(step?.note) || textOf(step?.reason_note) || null,
    context: Object.keys(context).length > 0 ? JSON.stringify(context) : null,
    offline: offline === true,
    occurredAt: at,
    userId,
    deviceId,
    syncOpId,
  });
}

/** Refuses to delete a repair with payments, used parts or an earlier visit, which the deleting device may not have known about. */
async function refuseIfUsed(shop: ShopWriter, { id, status, currentCycle }: Repair): Promise<void> {
  const left = await shop.tx.first(sql`SELECT ${withPayments(id)} OR ${withUsedParts(id)} AS something`, {
    something: boolean(),
  });
  const canGo = (status === 'pending' || status === 'cancelled') && currentCycle === 1;
  if (left?.something || !canGo) throw new Refusal(422, 'case_not_deletable');
}
