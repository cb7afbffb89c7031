/*
 * Takes in three repairs through `saveIntake` on a test database and checks which of them
 * `readRelatedCases` links by device and by customer. The order of the intakes matters, as the
 * third one reuses a customer id that the first lookup returns.
 */
import { expect, it } from 'vitest';
import { someViewer } from '#core/shop/some-viewer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { saveIntake } from '../intake/save-intake.ts';
import { readRelatedCases } from './related-cases.ts';

it('finds earlier repairs of the same device, however its number was typed, and of the same customer', async () => {
  const { db, writer } = testWriter();
  async function takeIn(id: string, customer: { name: string; id?: string }, serials: readonly string[]) {
    const devices = serials.map((serial) => ({ problem: 'Écran', serial }));
    // The last digit is the length of the name, so Karim (5) and Amel (4) get different numbers.
    const intake = {
      id,
      devices,
      priority: 'normal',
      customer: { phone: `+21355512345${customer.name.length}`, ...customer },
    } as const;
    await writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  }
  const read = (caseId: string, of: 'device' | 'customer', onlyOwn = false) =>
    readRelatedCases(db, someViewer({ seesRepairs: onlyOwn ? 'own' : 'all' }), { caseId, of, limit: 50 });
  const idsOf = async (id: string) => {
    const [sameDevice, sameCustomer] = [await read(id, 'device'), await read(id, 'customer')];
    return [...[sameDevice, sameCustomer].map(({ rows }) => rows.map((row) => row.id)), sameDevice.hasSerial];
  };

  await takeIn('sold', { name: 'Karim' }, ['F2L-X7', '3568', '-']);
  await takeIn('first', { name: 'Amel' }, [' f2lx7 ', '35-68']);
  const [first] = (await read('sold', 'device')).rows;
  await takeIn('second', { name: 'Amel', id: first!.customerId }, [' - ']);
  // `F2L-X7` and ` f2lx7 ` count as one serial number. A lone `-` counts as none, so `sold` and
  // `second` are not linked by it.
  expect(await idsOf('first')).toEqual([['sold'], ['second'], true]);
  expect(await idsOf('second')).toEqual([[], ['first'], false]);
  // This viewer may not see `first` itself, so even its serial numbers go unmentioned.
  expect(await read('first', 'device', true)).toEqual({ rows: [], count: 0, hasSerial: false });
  expect(await read('first', 'customer', true)).toMatchObject({ rows: [] });
});
