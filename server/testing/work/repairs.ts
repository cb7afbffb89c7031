import { caseStatuses } from '#core/codes/cases.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import type { WireRow } from '#core/sync/wire.ts';
import { caseTransitionTable } from '#features/cases/data/workflow/case-transitions.ts';
import { moveStock } from './stock.ts';
import { currency, one, rows, type Shop, type WorkKind } from './work.ts';

export const repairWork: WorkKind = {
  // A repair takes many moves to its end.
  actions: [takeIn, moveOn, moveOn, moveOn, moveOn, usePart],
  edits: [writeIntakeNotes, addNote, call],
};

async function takeIn({ tx, random, now, news }: Shop): Promise<void> {
  const reference = `MNT-${news}`;
  const known = random.chance(0.5) && (await one({ tx, random }, customers));
  const customerId = known ? known.id : await tx.create(customers, { name: String(news) });
  const times = { receivedAt: now, statusChangedAt: now };
  const caseId = await tx.create(cases, {
    ...times,
    reference,
    currency,
    trackingToken: reference,
    customerId,
  });
  const caseCycleId = await tx.create(caseCycles, { caseId, number: 1, openedAt: now });
  await tx.update(cases, caseId, { currentCycleId: caseCycleId });
  const device = { itemIndex: 1, labelCode: `${reference}-1`, reportedProblem: 'Écran cassé' };
  await tx.create(caseItems, { ...device, caseId, caseCycleId });
}

/** Mostly a move that the repair allows; the app refuses the others before it writes. */
async function moveOn(shop: Shop): Promise<void> {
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

async function usePart(shop: Shop): Promise<void> {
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

async function writeIntakeNotes(shop: Shop): Promise<void> {
  const repair = await one(shop, cases);
  if (repair) await shop.tx.update(cases, repair.id, { intakeNotes: String(shop.news) });
}

async function addNote(shop: Shop): Promise<void> {
  const repair = await one(shop, cases);
  if (repair) await shop.tx.create(caseNotes, { caseId: repair.id, body: String(shop.news) });
}

async function call(shop: Shop): Promise<void> {
  const repair = await one(shop, cases);
  if (!repair) return;
  const { id: caseId, customerId } = repair;
  const outcome = shop.random.pick(['reached', 'no_answer']);
  const contact = { channel: 'call', outcome, occurredAt: shop.now } as const;
  await shop.tx.create(caseContacts, { ...contact, caseId, customerId });
}
