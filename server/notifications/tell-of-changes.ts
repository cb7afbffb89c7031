/*
 * Turns the operations that a member has pushed into notifications for colleagues. Each operation
 * goes to the tellers listed for its entity, one after another, and then the stock movements of
 * the whole batch are judged together. The tellers read the current rows back, so the operations
 * must have been applied before; where the row they need is missing, they end quietly. They narrow
 * the staff by rights, by who may see the repair and by who made the change, and leave each
 * member's own choice to notify.
 */
import { shownReference } from '#core/codes/case-reference.ts';
import { sumOf } from '#core/data/group-by.ts';
import { readTexts } from '#core/data/json.ts';
import { objectOf, textOf } from '#core/data/json-values.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { users } from '#core/db/tables/users.ts';
import { update } from '#core/db/write.ts';
import { withoutTokens } from '#features/cases/data/index.ts';
import { availableQty, stockLevelOf } from '#features/parts/data/index.ts';
import { worksIn } from '../accounts/member.ts';
import { asMember, type StaffMember, staffWhere } from '../accounts/staff.ts';
import { thoseWhoSee } from '../cases/may-see-repair.ts';
import { notifications } from '../store/server-tables.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import type { PushOperation } from '../sync/operation.ts';
import { notify, staffConcernedBy } from './notify.ts';
import {
  amountOf,
  tellAuthor,
  tellOfDeviceSoldTwice,
  tellOfForgottenCustomer,
  tellOfMoneyReturnedTwice,
} from './tell-of-conflicts.ts';
import * as texts from './texts.ts';

type Tell = (shop: ShopWriter, operation: PushOperation) => Promise<void>;

/**
 * Keyed by the operation's entity. One without an entry, such as stock_movements, has no teller in
 * the loop.
 */
const tellers: Readonly<Record<string, readonly Tell[]>> = {
  cases: [tellOfAssignment, tellOfForgottenCustomer],
  case_notes: [tellOfMentions],
  payments: [tellOfNewPayment],
  sales: [tellOfForgottenCustomer],
  quotes: [tellOfForgottenCustomer],
  sale_lines: [tellOfDeviceSoldTwice],
};

/** Notifies the staff about changes that a colleague has just made. Nobody is notified of their own work. */
export async function tellOfChanges(shop: ShopWriter, operations: readonly PushOperation[]): Promise<void> {
  for (const operation of operations) {
    for (const tell of tellers[operation.entity] ?? []) await tell(shop, operation);
  }
  // Takes the whole batch, because several movements of one part must be added up to know its
  // level before them.
  await tellOfLowStock(shop, operations);
}

async function tellOfAssignment(shop: ShopWriter, operation: PushOperation): Promise<void> {
  const { changes, entity_id: id, user_id: actor, op_id: subject } = operation;
  const technicianId = changes.technician_id;
  // Undefined means that the operation left the technician alone. Null, a removal, still goes on,
  // since it may change who sees the repair.
  const repair = technicianId === undefined ? undefined : await shop.read(cases, id);
  if (!repair) return;
  // Comes before the checks below, so that news is also taken back when nobody is to be told, as
  // after a removal or when members assign themselves.
  await takeBackNews(shop, repair);
  // The row may already hold another technician than this operation set; then the assignment is
  // out of date and nobody hears of it.
  if (technicianId !== repair.technicianId || technicianId === actor || repair.isDemo) return;
  const [device] = await shop.find(caseItems, sql`case_id = ${id} AND cycle = ${repair.currentCycle}`);
  const to = await whoMaySee(shop, repair, (staff) => staff.user.id === technicianId);
  await notify(shop, to, {
    event: 'case_assigned',
    subject,
    title: texts.assigned,
    body: texts.assignedBy,
    values: {
      reference: referenceOf(repair),
      name: await nameOf(shop, actor),
      device: [device?.brand, device?.model].filter(Boolean).join(' '),
      note: textOf(objectOf(operation.meta).note) ?? '',
    },
    link: { type: 'case', id },
  });
}

/** Removes notifications about a repair from members who may no longer see it, because the link would lead nowhere. */
async function takeBackNews(shop: ShopWriter, repair: Row<typeof cases>): Promise<void> {
  // A link to the repair itself has its id in id, a link to one of its notes in case_id. A missing
  // key gives NULL, which never makes the condition true, so other links stay untouched.
  const isOfIt = sql`user_id IN (SELECT id FROM ${users} WHERE tenant_id = ${shop.tenantId}) AND dismissed_at IS NULL
    AND ${repair.id} IN (json_extract(link, '$.id'), json_extract(link, '$.case_id'))`;
  const told = await shop.tx.all(
    sql`SELECT DISTINCT user_id FROM ${notifications} WHERE ${isOfIt}`,
    pick(notifications, 'userId'),
  );
  if (told.length === 0) return;
  const staff = await staffWhere(shop.tx, sql`user.id IN ${told.map(({ userId }) => userId)}`);
  const seeing = (await thoseWhoSee(shop.tx, repair, staff)).map(({ user }) => user.id);
  // The rows stay and are only marked as dismissed. The condition is the same as in the query
  // above, so members who still see the repair keep theirs.
  await shop.tx.run(
    update(notifications, { dismissedAt: shop.now }, sql`${isOfIt} AND user_id NOT IN ${seeing}`),
  );
}

async function tellOfMentions(shop: ShopWriter, { op, entity_id: id, user_id: actor }: PushOperation) {
  // A notification quotes the note.
  if (op === 'delete') {
    // The subject is the note's id, as set below, so this reaches every member's copy. Dismissing
    // alone would leave the quoted text in the row.
    await shop.tx.run(
      update(notifications, { body: '', dismissedAt: shop.now }, sql`event = 'mention' AND subject = ${id}`),
    );
  }
  // Later edits of a note notify nobody, even if they add a mention.
  if (op !== 'create') return;
  const note = await shop.read(caseNotes, id);
  const repair = note?.caseId && (await shop.read(cases, note.caseId));
  if (!note || !repair) return;
  // Duplicates do no harm: the list only filters the staff, so each member is met once.
  const mentioned = readTexts(note.mentions).filter((userId) => userId !== actor);
  if (mentioned.length === 0) return;
  const to = await whoMaySee(shop, repair, (staff) => mentioned.includes(staff.user.id));
  await notify(shop, to, {
    event: 'mention',
    subject: id,
    title: texts.mentioned,
    body: texts.mentionedIn,
    values: {
      name: await nameOf(shop, actor),
      reference: referenceOf(repair),
      note: withoutTokens(note.body).slice(0, 200),
    },
    link: { type: 'case_note', id, case_id: repair.id },
  });
}

async function tellOfNewPayment(shop: ShopWriter, { op, entity_id: id, user_id: actor }: PushOperation) {
  if (op === 'create') await tellOfPayment(shop, id, actor);
}

/** Tells who follows the shop's money that some came in. Credit that a customer spends came in earlier. */
export async function tellOfPayment(shop: ShopWriter, id: string, actor: string): Promise<void> {
  const payment = await shop.read(payments, id);
  if (!payment) return;
  // Must precede the check of the amount, which would drop a reversal.
  if (payment.type === 'reversal' && payment.deletedAt !== null)
    return tellOfMoneyReturnedTwice(shop, payment, actor);
  if (payment.amount <= 0 || !['deposit', 'partial', 'final'].includes(payment.type)) return;
  const repair = payment.caseId ? await shop.read(cases, payment.caseId) : undefined;
  const customer = payment.customerId ? await shop.read(customers, payment.customerId) : undefined;
  const concerned = await staffConcernedBy(shop, 'payment_received');
  const others = concerned.filter(({ user }) => user.id !== actor);
  // Shared by both notices below, which differ in event, text and recipients.
  const about = {
    subject: id,
    values: {
      amount: amountOf(payment),
      reference: repair ? referenceOf(repair) : '',
      name: customer?.name ?? '',
    },
    link: { type: 'payment', id },
  };
  // Spent credit skips this notice but not the check for a deleted repair further down.
  if (payment.method !== 'customer_credit') {
    const { branchId } = payment;
    // For payments without a repair. One without a branch concerns all the others; with a repair,
    // the right to see it decides instead.
    const inItsBranch = others.filter((one) => branchId === null || worksIn(asMember(one, ''), branchId));
    await notify(shop, repair ? await thoseWhoSee(shop.tx, repair, others) : inItsBranch, {
      event: 'payment_received',
      title: texts.paid,
      ...(repair && { body: texts.paidFor }),
      ...about,
    });
  }
  // Here the author is told, though left out above as the one who took the payment.
  if (!repair || repair.deletedAt === null) return;
  // The payment was taken before its device heard that the repair was deleted. The author must tell the customer what
  // happens to the money.
  await tellAuthor(shop, actor, { title: texts.repairGone, body: texts.repairGoneWhat, ...about });
}

/** Notifies once when a part's stock becomes low, not again with every further piece. */
async function tellOfLowStock(shop: ShopWriter, operations: readonly PushOperation[]): Promise<void> {
  const moves = operations.filter(({ entity, op }) => entity === 'stock_movements' && op === 'create');
  if (moves.length === 0) return;
  const moved = await shop.find(stockMovements, sql`id IN ${moves.map(({ entity_id }) => entity_id)}`);
  const found = await shop.find(parts, sql`id IN ${[...new Set(moved.map(({ partId }) => partId))]}`);
  for (const part of found) {
    // All of the batch's movements of this part, with their signs: -1 and -2 give -3.
    const change = sumOf(
      moved.filter(({ partId }) => partId === part.id),
      ({ qty }) => qty,
    );
    // The cached quantity already contains the batch, so taking the change off gives the stock
    // before it. With 2 left after a change of -3, the level before is that of 5 pieces.
    const before = stockLevelOf({ ...part, qtyCache: part.qtyCache - change });
    const level = stockLevelOf(part);
    // Only the step from ok to another level counts. A part that was already low stays silent, and
    // so does one without a level.
    if (!part.isActive || level === undefined || level === 'ok' || before !== 'ok') continue;
    // A movement's id is the subject, not the part's, so that a part that was refilled and runs
    // low again is fresh news. A negative quantity is shown as 0.
    await notify(shop, await staffConcernedBy(shop, 'low_stock'), {
      event: 'low_stock',
      subject: moved.find(({ partId }) => partId === part.id)!.id,
      title: texts.lowStock,
      body: texts.stockLeft,
      values: { part: part.name, count: Math.max(0, availableQty(part)) },
      link: { type: 'part', id: part.id },
    });
  }
}

async function whoMaySee(
  shop: ShopWriter,
  repair: Row<typeof cases>,
  isMeant: (staff: StaffMember) => boolean,
): Promise<StaffMember[]> {
  // The event case_assigned needs no right, so this starts from all members who may work now.
  // Mentions pass through here too: a right added to that event would also narrow who hears of
  // them.
  const staff = await staffConcernedBy(shop, 'case_assigned');
  return thoseWhoSee(shop.tx, repair, staff.filter(isMeant));
}

function referenceOf({ reference, currentCycle }: Row<typeof cases>): string {
  return shownReference(reference, currentCycle);
}

/**
 * An unknown user gives an empty name, so the notice is still sent.
 */
async function nameOf(shop: ShopWriter, userId: string): Promise<string> {
  return (await shop.read(users, userId))?.name ?? '';
}
