/*
 * Lets two devices hand out the same repair number while they are apart, then syncs both and
 * checks that the later one is renumbered. The new number has to arrive on the device that made
 * the repair, and its label has to follow.
 */
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { reservedReferences } from '#core/db/tables/reserved-references.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { openCounter } from '../testing/open-counter.ts';

it('gives the second of two repairs with one number the next one, on its device and labels, too', async () => {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  const customerId = await counter.stock((shop) => shop.create(customers, { name: 'Amine Toumi' }));
  // The bench needs the customer on its own device before it can take in a repair for them.
  await bench.device.sync('good');
  const takeIn = async ({ device }: Pick<typeof bench, 'device'>) => {
    const devices = [{ problem: 'Écran cassé' }];
    const intake = { id: newId(), customer: { id: customerId }, devices, priority: 'normal' } as const;
    await device.writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: true });
    return intake.id;
  };
  // Both have lost what they knew of their numbers.
  for (const { device } of [counter, bench])
    await device.database.run(sql`DELETE FROM ${reservedReferences}`);
  const [first, second] = [await takeIn(counter), await takeIn(bench)];
  // Makes sure that the clash really exists; otherwise the rest would prove nothing.
  expect((await bench.read(cases, second)).reference).toBe((await counter.read(cases, first)).reference);
  // The counter syncs first and keeps its number, so the bench's repair is the one to change.
  await counter.device.sync('good');
  await bench.device.sync('good');
  const { reference } = await bench.read(cases, second);
  expect(reference).toMatch(/^MNT-\d{6}$/);
  const labels = (await bench.all(caseItems)).map(({ caseId, labelCode }) => [caseId, labelCode]);
  // A label is the reference plus the place of the item: MNT-000002 would give MNT-000002-1.
  expect(labels).toContainEqual([second, `${reference}-1`]);
});
