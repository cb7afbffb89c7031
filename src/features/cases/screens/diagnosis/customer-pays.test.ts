/*
 * Checks the sum that `customerPays` makes of typed prices. The repair is read from a test
 * database through `readBilledCase`, so the tax settings and the fees take part as stored.
 */
import { expect, it } from 'vitest';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { readBilledCase } from '../../data/bill/case-content.ts';
import { customerPays } from './customer-pays.ts';
import type { DeviceDiagnosis } from './device-diagnosis.ts';

const found = { diagnosis: 'Dalle', reason: '', proposedRepair: '', laborPrice: undefined };
const typed = (id: string, proposedPrice: number | undefined, notRepairable = false): DeviceDiagnosis => ({
  ...found,
  id,
  proposedPrice,
  notRepairable,
});

// The expected sums contain 19% tax on the devices' amounts and none on the extra fee. First case:
// 300,000 becomes 357,000 with tax, and 407,000 with the fee of 50,000. Second case: the tablet
// costs its diagnosis fee of 50,000, so 150,000 becomes 178,500, and 228,500 with the fee. In the
// last case no device can be repaired, so the phone's typed price does not count.
it.each<[string, DeviceDiagnosis[], number | undefined]>([
  ['tax and a fee', [typed('phone', 100_000), typed('tablet', 200_000)], 407_000],
  [
    'the diagnosis of a device that nobody mends',
    [typed('phone', 100_000), typed('tablet', 0, true)],
    228_500,
  ],
  ['nothing', [typed('phone', 100_000, true), typed('tablet', undefined, true)], undefined],
])('tells whoever sets a price what the customer will hear: %s', async (_, diagnoses, due) => {
  const db = testDatabase();
  // Prices are stored as excluding tax, so it is added on top.
  const values = JSON.stringify({ 'tax.enabled': true, 'tax.prices_include_tax': false });
  await db.run(someRow(tenantSettings, { id: 'tax', values }));
  await db.run(someRow(cases, { id: 'c', customerId: 'a', extraFees: 50_000 }));
  // Both devices have a diagnosis fee, but it enters the sum only for the one given up.
  for (const [itemIndex, id] of ['phone', 'tablet'].entries()) {
    await db.run(someRow(caseItems, { id, caseId: 'c', caseCycleId: 'c', itemIndex, diagnosisFee: 50_000 }));
  }
  const billed = await readBilledCase(db, { tenantId: 'shop' }, 'c');
  expect(customerPays(billed!, diagnoses)).toBe(due);
});
