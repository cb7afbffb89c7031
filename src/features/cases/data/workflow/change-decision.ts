import type { CaseStatus } from '#core/codes/cases.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { devicePrice } from '#core/money/device-price.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { changeCase, type StoredCase } from '../change-case.ts';
import { type CaseDetail, devicesOfCurrentCycle } from '../detail/case-detail.ts';
import type { CaseDevice } from '../detail/case-device.ts';
import { isTransitionAllowed } from './case-transitions.ts';
import { readPricedDevice } from './device-prices.ts';
import { refuseImpossible, writeStatus } from './move-case-status.ts';
import { addAnswers, type Decision, type DecisionEntry } from './record-decision.ts';

/** The devices whose price the customer has answered. */
export function decidedDevices(detail: CaseDetail): CaseDevice[] {
  return devicesOfCurrentCycle(detail).filter(
    ({ decision }) => decision === 'accepted' || decision === 'refused',
  );
}

/**
 * Records that customers think better of it: they want their device back in the middle of the repair, or agree after all. The
 * last price holds. Returns the new status of the repair.
 */
export function changeCustomerDecision(
  tx: SyncTransaction,
  { caseId, entries, contact }: Decision,
): Promise<CaseStatus> {
  return changeCase(tx, caseId, async (repair) => {
    for (const entry of entries) await askAgain(tx, repair, entry);
    if (!isTransitionAllowed(repair.status as CaseStatus, 'inspected')) {
      refuseImpossible(repair.status, 'in_progress');
      await writeStatus(tx, repair, 'in_progress');
    }
    await writeStatus(tx, repair, 'inspected', { requote: { reason: 'other' } });
    const answers = entries.map(({ seen: _, ...answer }) => answer);
    return addAnswers(tx, { ...repair, status: 'inspected' }, { entries: answers, contact });
  });
}

/** Offers the price of a device once more. Only then does the server take another answer. */
async function askAgain(tx: SyncTransaction, repair: StoredCase, { itemId, seen }: DecisionEntry) {
  const { device, versions } = await readPricedDevice(tx, repair, itemId);
  const proposedPrice = devicePrice(device);
  await tx.update(caseItems, itemId, { decision: 'pending', decisionAt: null, proposedPrice }, { seen });
  const offer = versions.find(({ amount }) => amount === proposedPrice);
  if (offer) await tx.update(quoteVersions, offer.id, { status: 'proposed' });
}
