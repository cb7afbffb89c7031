/*
 * Runs `printReceipt` for a repair that was never written to the test database, so that the failed
 * lookup must end as the French `NoReceipt` message in the snack.
 */
import { expect, it } from 'vitest';
import { testWriter } from '#core/sync/test-writer.ts';
import { snackProvider } from '#core/ui/feedback/snack.ts';
import { deviceOf } from '#documents/testing/device-of.ts';
import { printReceipt } from './print-receipt.ts';

it('says that there is no receipt to print here, if the member may not see the repair', async () => {
  const device = deviceOf(testWriter().db);
  await printReceipt(device, { id: 'payment', caseId: 'elsewhere', saleId: null });
  expect(device.read(snackProvider)?.message).toBe('Aperçu du reçu indisponible.');
});
