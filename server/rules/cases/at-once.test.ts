import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { deleteCase } from '#features/cases/data/edits/delete-case.ts';
import { addDevice } from '#features/cases/data/edits/edit-devices.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { recordCustomerDecision } from '#features/cases/data/workflow/record-decision.ts';
import { saveDiagnosis } from '#features/cases/data/workflow/save-diagnosis.ts';
import { recordCasePayment } from '#features/payments/index.ts';
import { openCounter } from '../../testing/open-counter.ts';

/** A repair that both the counter and the bench know, and then neither hears of the other. */
async function openShop() {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  const id = newId(counter.now());
  const customer = { name: 'Amine Toumi', phone: '+213550123456' };
  const intake = { id, customer, devices: [{ problem: 'Écran' }], priority: 'normal' } as const;
  const now = counter.now();
  await counter.device.writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  const meet = async () => {
    for (const { device } of [counter, bench, counter]) await device.sync('good');
  };
  await meet();
  return { counter, bench, id, now, meet };
}

it('numbers the devices that two members add to a repair at once', async () => {
  const { counter, bench, id, meet } = await openShop();
  await counter.device.writer.transaction(addDevice, id, { problem: 'Batterie' });
  await bench.device.writer.transaction(addDevice, id, { problem: 'Micro' });
  await meet();
  for (const { all } of [counter, bench]) {
    const labels = (await all(caseItems)).map(({ labelCode }) => labelCode.slice(-2)).sort();
    expect(labels).toEqual(['-1', '-2', '-3']);
  }
});

it('keeps the price that was agreed first, and tells who agreed on another', async () => {
  const { counter, bench, id: caseId, meet } = await openShop();
  const { id: itemId } = (await counter.all(caseItems))[0]!;
  const found = { itemId, diagnosis: 'Cassé', proposedRepair: '', laborPrice: null, proposedPrice: 6500 };
  const entries = [{ ...found, notRepairable: false, notRepairableReason: '' }];
  await counter.device.writer.transaction(saveDiagnosis, { caseId, entries, canSetPrice: true });
  await meet();
  for (const [{ device }, price] of [[counter, 6000] as const, [bench, 5000] as const]) {
    await device.writer.transaction(recordCustomerDecision, {
      caseId,
      entries: [{ itemId, isAccepted: true, price }],
    });
  }
  await meet();
  expect(await bench.refusal()).toBe('item_decision_locked');
  for (const { read } of [counter, bench]) {
    expect(await read(cases, caseId)).toMatchObject({ status: 'quote_accepted', billedTotal: 6000 });
  }
});

it('keeps money as credit that was taken for a repair while somebody deleted it', async () => {
  const { counter, bench, id: caseId, now, meet } = await openShop();
  await counter.device.writer.transaction(deleteCase, caseId, '');
  const payment = { id: newId(now), caseId, amount: 1000, method: 'card_tpe', type: 'partial' } as const;
  await bench.device.writer.transaction((tx) => recordCasePayment(tx, payment));
  await meet();
  for (const { all } of [counter, bench]) expect(await all(customers)).toMatchObject([{ creditCache: 1000 }]);
});
