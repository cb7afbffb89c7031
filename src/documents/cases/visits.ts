import { sumOf } from '#core/data/group-by.ts';
import { shareOut } from '#core/money/booked-money.ts';
import { discountOf } from '#core/money/discount.ts';
import {
  type CaseDocumentsData,
  type DocumentedCycle,
  type DocumentedDevice,
  type DocumentedPayment,
  isGoingBack,
} from './case-documents-data.ts';
import { costOf, invoiceNumberIn } from './cycles.ts';

/** What one stay of the devices in the shop cost, from the price of each to the total, and what was paid of that. */
export interface Visit {
  readonly cycle: DocumentedCycle;
  /** None while the devices are in the shop: its invoice is a pro forma. */
  readonly invoiceNumber: string | null;
  readonly devices: readonly DocumentedDevice[];
  readonly fees: number;
  readonly discount: number;
  readonly rounding: number;
  readonly total: number;
  readonly money: readonly DocumentedPayment[];
}

type Repair = Pick<
  CaseDocumentsData,
  | 'cycles'
  | 'devices'
  | 'payments'
  | 'fees'
  | 'discountAmount'
  | 'discountPercentBp'
  | 'pricesIncludeTax'
  | 'roundTotalTo'
  | 'billedTotal'
  | 'invoiceNumber'
>;

/** All of a repair, the first one first. */
export function visitsOf(data: Repair): Visit[] {
  const cycles = data.cycles.map((cycle) => ({ ...cycle, cost: costOf(cycle, data) }));
  const money = shareOut(
    data.payments,
    cycles.map(({ cost }) => cost),
  );
  // Fees and the discount are noted for the repair as a whole.
  const left = { ...data, fees: [...data.fees] };
  return data.cycles.map((cycle, index) => {
    const total = cycles[index]!.cost;
    const devices = data.devices.filter((device) => device.cycle === cycle.number && isGoingBack(device));
    const extras = takeExtras(left, devices, total);
    const invoiceNumber = invoiceNumberIn(cycles[index]!, cycles, data.invoiceNumber);
    return { cycle, invoiceNumber, devices, ...extras, total, money: money[index]! };
  });
}

/** The visits that have an invoice, or will: they cost something. */
export function billedVisits(data: Repair): Visit[] {
  return visitsOf(data).filter(
    ({ total, devices }) => total !== 0 || devices.some(({ billableAmount }) => billableAmount > 0),
  );
}

type Left = Omit<Repair, 'fees' | 'discountAmount'> & { fees: number[]; discountAmount: number };

/**
 * What stands between the prices of the devices and the total of their visit: as many of the fees as lead to it, and the
 * discount. Takes them from what is left for later visits.
 */
function takeExtras(
  left: Left,
  devices: readonly DocumentedDevice[],
  total: number,
): Pick<Visit, 'fees' | 'discount' | 'rounding'> {
  const prices = sumOf(devices, ({ billableAmount }) => billableAmount);
  const tax = left.pricesIncludeTax ? 0 : sumOf(devices, ({ taxAmount }) => taxAmount);
  const rest = total - prices - tax;
  for (let count = left.fees.length; count >= 0; count--) {
    const fees = sumOf(left.fees.slice(0, count));
    const discount = discountOf(prices + fees, left);
    const rounding = rest - fees + discount;
    if (Math.abs(rounding) >= left.roundTotalTo) continue;
    left.fees.splice(0, count);
    left.discountAmount -= Math.min(discount, left.discountAmount);
    return { fees, discount, rounding };
  }
  // A fee was taken off since, or the discount changed.
  return { fees: Math.max(0, rest), discount: Math.max(0, -rest), rounding: 0 };
}
