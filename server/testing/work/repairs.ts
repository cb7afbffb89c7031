import { caseStatuses } from '#core/codes/cases.ts';
import { newId } from '#core/data/new-id.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import type { WireRow } from '#core/sync/wire.ts';
import { type IntakeSubmission, saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { addCaseNote } from '#features/cases/data/notes/add-note.ts';
import { caseTransitionTable } from '#features/cases/data/workflow/case-transitions.ts';
import { recordContact } from '#features/cases/data/workflow/record-contact.ts';
import { moveStock } from './stock.ts';
import { asAction, currency, type OpenShop, one, rows, type Work } from './work.ts';

/** Mostly a move that the repair allows; the app refuses the others before it writes. */
async function moveOn(shop: OpenShop): Promise<void> {
  const { tx, random, now, news } = shop;
  const repair = await one(shop, cases);
  if (!repair) return;
  const next = caseTransitionTable.filter(({ from }) => from === repair.status);
  const move = random.chance(0.7) ? next[0] : random.pick([...next, undefined]);
  if (!move) return tx.transition(cases, repair.id, random.pick(caseStatuses.all));
  const { id: caseId, currentCycle: cycle } = repair;
  const devices = await rows(shop, caseItems, (device) => device.caseId === caseId && device.cycle === cycle);
  for (const device of devices) {
    if (move.to === 'inspected')
      await tx.update(caseItems, device.id, { laborPrice: news, decision: 'pending' });
    if (move.to === 'quote_accepted') {
      await tx.update(caseItems, device.id, { decision: 'accepted', agreedPrice: news });
    }
    if (move.to === 'quote_refused') await tx.update(caseItems, device.id, { decision: 'refused' });
  }
  if (move.command === 'ReopenCase') {
    const number = cycle + 1;
    const caseCycleId = await tx.create(caseCycles, {
      caseId,
      number,
      labelSuffix: `R${cycle}`,
      openedAt: now,
    });
    const device = { itemIndex: 1, labelCode: `${repair.reference}-R${cycle}-1`, reportedProblem: 'Encore' };
    await tx.create(caseItems, { ...device, caseId, caseCycleId, cycle: number });
    await tx.transition(cases, caseId, 'pending', { meta: { reopen: { cycle_id: caseCycleId } } });
    const reopenCount = repair.reopenCount + 1;
    await tx.update(cases, caseId, { currentCycle: number, currentCycleId: caseCycleId, reopenCount });
    return;
  }
  const handling = { payment_handling: random.pick(['refund', 'keep_as_credit']) };
  const meta: WireRow = {
    ...(move.to === 'cancelled' && { cancel: { reason: 'duplicate', ...handling } }),
    ...(move.to === 'delivered' && { handover: { leave_debt: true } }),
    ...(move.to === 'returned_unrepaired' && {
      handover: { leave_debt: true, diagnosis_fees: devices.map(({ id }) => ({ item_id: id, amount: 500 })) },
    }),
  };
  await tx.transition(cases, caseId, move.to, { meta });
  await tx.update(cases, caseId, { statusChangedAt: now });
}

async function usePart(shop: OpenShop): Promise<void> {
  const { tx, random, now } = shop;
  const device = await one(shop, caseItems);
  const part = await one(shop, parts);
  if (!device || !part) return;
  const { id: caseItemId, caseId, cycle } = device;
  const state = random.pick(['used', 'planned']);
  const price = { buyPrice: 500, sellPrice: 900, lineTotal: 900 };
  const casePartId = await tx.create(caseParts, {
    ...{ ...price, caseId, caseItemId, cycle, state },
    partId: part.id,
    name: part.name,
  });
  if (state === 'used')
    await moveStock(shop, part, { type: 'case_use', qty: -1, casePartId, caseId, occurredAt: now });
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
  await saveIntake(writer, intake, { now, currency, isOffline: false });
};

const writeIntakeNotes: Work = async ({ writer, database, random, news }) => {
  const repair = await one({ tx: database, random }, cases);
  if (repair) await writer.update(cases, repair.id, { intakeNotes: String(news) });
};

const addNote: Work = async ({ writer, database, random, news }) => {
  const repair = await one({ tx: database, random }, cases);
  if (repair) await addCaseNote(writer, repair.id, String(news));
};

const call: Work = async ({ writer, database, random, now }) => {
  const repair = await one({ tx: database, random }, cases);
  if (!repair) return;
  const outcome = random.pick(['reached', 'no_answer']);
  await recordContact(writer, {
    caseId: repair.id,
    contact: { channel: 'call', outcome, context: 'other' },
    now,
  });
};

export const repairWork: readonly Work[] = [
  ...[takeIn, takeIn, asAction(usePart), writeIntakeNotes, addNote, call],
  // A repair takes many moves to its end.
  ...new Array<Work>(5).fill(asAction(moveOn)),
];
