import { type CaseStatus, caseStatuses, isClosedStatus } from '#core/codes/cases.ts';
import { newId } from '#core/data/new-id.ts';
import { readRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { readFeeLines } from '#core/money/case-fees.ts';
import { dayOf } from '#core/time/day.ts';
import { readCaseDevices } from '#features/cases/data/detail/case-device.ts';
import { deleteCase } from '#features/cases/data/edits/delete-case.ts';
import { assignTechnician, editCase } from '#features/cases/data/edits/edit-case.ts';
import { addDevice, editDevice, removeDevice } from '#features/cases/data/edits/edit-devices.ts';
import { MOST_FEES, setEstimatedPrice, setExtraFees } from '#features/cases/data/edits/edit-prices.ts';
import { type IntakeSubmission, saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { addCaseNote } from '#features/cases/data/notes/add-note.ts';
import { deleteNote, isOwnFreshNote, pinNote } from '#features/cases/data/notes/change-note.ts';
import { cancelCase } from '#features/cases/data/workflow/cancel.ts';
import { mayChangeAnswer, mayReopen, movesOf } from '#features/cases/data/workflow/case-moves.ts';
import {
  type CaseCommand,
  type CaseTransition,
  canComeBack,
  caseTransitionTable,
} from '#features/cases/data/workflow/case-transitions.ts';
import { changeCustomerDecision } from '#features/cases/data/workflow/change-decision.ts';
import { handOverCase } from '#features/cases/data/workflow/hand-over.ts';
import { moveCaseStatus } from '#features/cases/data/workflow/move-case-status.ts';
import { recordContact } from '#features/cases/data/workflow/record-contact.ts';
import { recordCustomerDecision } from '#features/cases/data/workflow/record-decision.ts';
import { reopenCase } from '#features/cases/data/workflow/reopen.ts';
import { requoteCase } from '#features/cases/data/workflow/requote.ts';
import { returnableDevices } from '#features/cases/data/workflow/returnable-devices.ts';
import { saveDiagnosis } from '#features/cases/data/workflow/save-diagnosis.ts';
import { readMoneyBack } from '../read-money-back.ts';
import { currency, offeredTo, one, type Shop, type Work } from './work.ts';

/** Mostly changes that the repair's status allows. The app refuses the others before it writes anything. */
const moveOn: Work = async (shop) => {
  const { writer, database: tx, random, permissions, statusTargets } = shop;
  const repair = await one({ tx, random }, cases);
  if (!repair) return;
  const next = movesFrom(repair);
  const move = random.chance(0.7) ? next[0] : random.pick([...next, undefined]);
  if (move && !isOffered(move, shop)) return;
  if (!move) {
    const led = new Set<CaseStatus>(['cancelled', 'pending', ...next.map(({ to }) => to)]);
    const to = random.pick(caseStatuses.all.filter((status) => !led.has(status)));
    // If this is refused and tried again later, it may be a diagnosis by then, which only those who may edit repairs
    // can do.
    const maySet = statusTargets?.includes(to) ?? true;
    const mayMove = maySet && permissions.has('cases.change_status') && permissions.has('cases.edit');
    return mayMove && writer.transition(cases, repair.id, to);
  }
  return make(move, shop, repair);
};

/** Sees a repair through, up to the hand-over and into its next visit. Otherwise few would come back in so short a time. */
const seeThrough: Work = async (shop) => {
  const { database: tx, random } = shop;
  const found = await one({ tx, random }, cases);
  for (let step = 0; found && step < 8; step++) {
    const repair = await readRow(tx, cases, found.tenantId, found.id);
    const move = repair && movesFrom(repair).find(({ to }) => to !== 'cancelled');
    if (!move || !isOffered(move, shop)) return;
    await make(move, shop, repair);
  }
};

/** A customer wants their device back after all, or lets it be repaired. */
const changeMind: Work = async ({ writer, database, random, permissions, statusTargets }) => {
  const moves = movesOf(permissions, statusTargets);
  const repair = await one({ tx: database, random }, cases, ({ status }) => mayChangeAnswer(status, moves));
  if (!repair || !moves.allows('inspected', 'quote_accepted') || !moves.allows('inspected', 'quote_refused'))
    return;
  const entries = (await readCaseDevices(database, repair.id))
    .filter(({ cycle, decision }) => cycle === repair.currentCycle && /accepted|refused/.test(decision))
    .map(({ id: itemId, decision }) => ({ itemId, isAccepted: decision === 'refused' }));
  if (entries.length > 0) await writer.transaction(changeCustomerDecision, { caseId: repair.id, entries });
};

type Repair = Row<typeof cases>;

function movesFrom(repair: Repair): CaseTransition[] {
  const isCancelledReturn = repair.status === 'cancelled' && canComeBack(repair);
  const status = isCancelledReturn ? 'delivered' : repair.status;
  return caseTransitionTable.filter(({ from }) => from === status);
}

async function make(
  move: CaseTransition,
  shop: Shop,
  { id: caseId, currentCycle: cycle }: Repair,
): Promise<unknown> {
  const all = await readCaseDevices(shop.database, caseId);
  const devices = move.to === 'pending' ? returnableDevices(all) : all.filter((one) => one.cycle === cycle);
  return steps[move.command](shop, { caseId, to: move.to, itemIds: devices.map(({ id }) => id) });
}

/**
 * Cancelling and reopening have buttons and rights of their own, also for members who may not change the status
 * otherwise.
 */
function isOffered({ from, to, command }: CaseTransition, { permissions, statusTargets }: Shop): boolean {
  if (command === 'CancelCase') return permissions.has('cases.cancel');
  return (
    movesOf(permissions, statusTargets).allows(from, to) ||
    (command === 'ReopenCase' && mayReopen({ status: from, currentCycle: 1 }, permissions))
  );
}

interface Moved {
  readonly caseId: string;
  readonly to: CaseStatus;
  /** The devices of the repair's current cycle, or those that can come back. */
  readonly itemIds: readonly string[];
}

const steps: Record<CaseCommand, (shop: Shop, repair: Moved) => Promise<unknown>> = {
  SaveDiagnosis({ writer, permissions, news }, { caseId, itemIds }) {
    const found = { diagnosis: String(news), proposedRepair: '', laborPrice: news, proposedPrice: news };
    const repairable = { notRepairable: false, notRepairableReason: '' };
    const entries = itemIds.map((itemId) => ({ ...found, ...repairable, itemId }));
    const canSetPrice = permissions.has('cases.set_price');
    return writer.transaction(saveDiagnosis, { caseId, entries, canSetPrice });
  },
  RecordCustomerDecision({ writer, random }, { caseId, to, itemIds }) {
    // Some of several devices may be returned unrepaired.
    const entries = itemIds.map((itemId, index) => ({
      itemId,
      isAccepted: to === 'quote_accepted' && (index === 0 || random.chance(0.5)),
    }));
    return writer.transaction(recordCustomerDecision, { caseId, entries });
  },
  TransitionCaseStatus: ({ writer }, { caseId, to }) => writer.transaction(moveCaseStatus, { caseId, to }),
  RequoteCase({ writer, news }, { caseId, itemIds }) {
    const prices = itemIds.map((itemId) => ({ itemId, amount: news }));
    return writer.transaction(requoteCase, { caseId, prices, reason: 'hidden_fault' });
  },
  HandOverCase: giveBack,
  ReturnCaseUnrepaired: giveBack,
  async CancelCase({ writer, database, random, permissions }, { caseId }) {
    const mayRefund = permissions.has('payments.refund') && random.chance(0.5);
    const paymentHandling = mayRefund ? 'refund' : 'keep_as_credit';
    // Earlier versions of the app do not tell the server what was handed out.
    const seen = random.chance(0.7) ? await readMoneyBack(database, caseId) : undefined;
    return writer.transaction(cancelCase, { caseId, reason: 'duplicate', paymentHandling, seen });
  },
  async ReopenCase({ writer, random, now }, { caseId, itemIds }) {
    if (itemIds.length === 0) return;
    const because = { reason: 'same_problem', isOutOfWarrantyConfirmed: true } as const;
    const laborFree = random.chance(0.5);
    const cameBack = random.chance(0.5) ? itemIds : itemIds.slice(-1);
    await writer.transaction(reopenCase, {
      caseId,
      itemIds: cameBack,
      ...because,
      laborFree,
      today: dayOf(now),
    });
  },
};

async function giveBack({ writer, database, random, now, news }: Shop, { caseId, itemIds }: Moved) {
  const diagnosisFees = new Map(itemIds.map((id) => [id, random.pick([news, 0])]));
  const seen = await database.first(sql`SELECT * FROM ${cases} WHERE id = ${caseId}`, pick(cases, 'balance'));
  const today = dayOf(now);
  await writer.transaction(handOverCase, { caseId, leavesDebt: true, diagnosisFees, today, seen });
}

const takeIn: Work = async ({ writer, database, random, now, news }) => {
  const known = random.chance(0.5) && (await one({ tx: database, random }, customers));
  const phone = `+213550${String(news).padStart(6, '0')}`;
  const intake: IntakeSubmission = {
    id: newId(now),
    customer: known || { name: String(news), phone },
    devices: [{ problem: 'Écran cassé' }],
    priority: 'normal',
    deposit: random.chance(0.3) ? { amount: news, method: random.pick(['cash', 'card_tpe']) } : undefined,
  };
  await writer.transaction(saveIntake, intake, { currency, isOffline: false });
};

const correctRepair: Work = async ({ writer, database, random, now, news }) => {
  const repair = await one({ tx: database, random }, cases);
  const priority = random.pick(['normal', 'urgent'] as const);
  const edit = random.pick([{ intakeNotes: String(news) }, { promisedAt: now + news }, { priority }]);
  if (repair) await writer.transaction(editCase, repair.id, edit);
};

const estimate: Work = async ({ writer, database, random, permissions, news }) => {
  const repair = await one({ tx: database, random }, cases, isNew);
  if (repair && permissions.has('cases.set_price'))
    await writer.transaction(setEstimatedPrice, repair.id, news);
};

const giveToAnotherCustomer: Work = async ({ writer, database, random }) => {
  const repair = await one({ tx: database, random }, cases);
  const customer = await one({ tx: database, random }, customers, ({ id }) => id !== repair?.customerId);
  if (repair && customer) await writer.update(cases, repair.id, { customerId: customer.id });
};

const giveToSomebody: Work = async ({ writer, database, random }) => {
  const repair = await one({ tx: database, random }, cases);
  const technicianId = random.pick(['karim', 'amel', null]);
  if (repair) await writer.transaction(assignTechnician, { caseId: repair.id, technicianId });
};

const isNew = ({ status }: Row<typeof cases>) => status === 'pending';

const correctDevices: Work = async ({ writer, database: tx, random, news }) => {
  const repair = await one({ tx, random }, cases, isNew);
  if (!repair) return;
  const { id: caseId, currentCycle } = repair;
  const input = { problem: 'Vitre', color: String(news), accessories: ['charger'] };
  const isCurrent = (item: Row<typeof caseItems>) => item.caseId === caseId && item.cycle === currentCycle;
  const device = await one({ tx, random }, caseItems, isCurrent);
  if (!device || random.chance(0.4)) await writer.transaction(addDevice, caseId, input);
  else if (random.chance(0.6)) await writer.transaction(editDevice, { caseId, itemId: device.id, input });
  // The last device of a repair, or one with built-in parts, cannot be removed.
  else await writer.transaction(removeDevice, { caseId, itemId: device.id, reason: '' }).catch(() => {});
};

const changeFees: Work = async ({ writer, database: tx, random, permissions, news }) => {
  if (!permissions.has('cases.set_price')) return;
  const repair = await one({ tx, random }, cases, ({ status }) => !isClosedStatus(status));
  if (!repair) return;
  const known = readFeeLines(repair.extraFeeLines);
  const fee = { id: newId(), type: 'delivery', label: 'Yassir', amount: news } as const;
  const left = random.chance(0.7) ? known : known.slice(1);
  await writer.transaction(
    setExtraFees,
    repair.id,
    [...left, ...(random.chance(0.8) ? [fee] : [])].slice(0, MOST_FEES),
  );
};

const deleteRepair: Work = async ({ writer, database, random }) => {
  const repair = random.chance(0.3) && (await one({ tx: database, random }, cases));
  if (repair) await writer.transaction(deleteCase, repair.id, 'Doublon');
};

const addNote: Work = async ({ writer, database, random, news }) => {
  const repair = await one({ tx: database, random }, cases);
  if (repair) await writer.transaction(addCaseNote, repair.id, String(news));
};

const changeNote: Work = async ({ writer, database, random, userId, permissions, now }) => {
  const note = await one({ tx: database, random }, caseNotes);
  if (!note?.caseId) return;
  const { id, caseId, isPinned, createdBy: authorId, createdAt } = note;
  if (random.chance(0.7)) {
    if (permissions.has('cases.edit')) await writer.transaction(pinNote, { id, caseId }, !isPinned);
  } else if (permissions.has('cases.delete') || isOwnFreshNote({ authorId, createdAt }, userId, now)) {
    await writer.transaction(deleteNote, { id, caseId });
  }
};

const call: Work = async ({ writer, database, random }) => {
  const repair = await one({ tx: database, random }, cases);
  if (!repair) return;
  const outcome = random.pick(['reached', 'no_answer', 'wrong_number']);
  const customer = await one({ tx: database, random }, customers, ({ id }) => id === repair.customerId);
  await writer.transaction(recordContact, {
    caseId: repair.id,
    contact: { channel: 'call', outcome, context: 'other', phoneUsed: customer?.primaryPhone ?? null },
  });
};

export const repairWork = [
  ...offeredTo(['cases.create'], takeIn, takeIn),
  ...offeredTo(
    ['cases.edit'],
    correctRepair,
    estimate,
    giveToAnotherCustomer,
    giveToSomebody,
    call,
    correctDevices,
    changeFees,
    changeFees,
    changeFees,
  ),
  ...offeredTo(['cases.delete'], deleteRepair),
  ...offeredTo(['cases.view_all', 'cases.view_assigned'], addNote, changeNote),
  // Repeated, because a repair needs many changes to get finished.
  ...new Array<Work>(5).fill(moveOn),
  seeThrough,
  seeThrough,
  changeMind,
];
