import type { Reader } from '#core/db/database.ts';
import { readBilledCase } from '#features/cases/data/bill/case-content.ts';
import { paidForVisit } from '#features/cases/data/bill/paid-for-visit.ts';
import {
  type MoneyBack,
  moneyBackOf,
  readHeldForRepair,
  takenFrom,
} from '#features/payments/data/money-back.ts';

const place = { tenantId: 'shop' };

/** What the dialog says that the customer gets back if this repair is cancelled now. */
export async function readMoneyBack(read: Reader, caseId: string): Promise<MoneyBack> {
  const billed = (await readBilledCase(read, place, caseId))!;
  return moneyBackOf(takenFrom(await readHeldForRepair(read, place, caseId), paidForVisit(billed)));
}
