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
import { costOfCycle, invoiceNumberIn } from './cycles.ts';

/** A cycle of a repair as its customer is billed for it: the prices of the devices, the total, and what was paid. */
export interface Visit {
  readonly cycle: DocumentedCycle;
  /** Null until the server has confirmed that the devices have left. Until then the invoice is a pro forma. */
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

/** All visits of a repair, in order. */
export function visitsOf(data: Repair): Visit[] {
  const cycles = data.cycles.map((cycle) => ({ ...cycle, cost: costOfCycle(cycle, data) }));
  const money = shareOut(
    data.payments,
    cycles.map(({ cost }) => cost),
  );
  // Fees and discount are stored for the whole repair, so they are divided among the visits.
  const left = { ...data, fees: [...data.fees] };
  return data.cycles.map((cycle, index) => {
    const total = cycles[index]!.cost;
    const devices = data.devices.filter((device) => device.cycle === cycle.number && isGoingBack(device));
    const extras = takeExtras(left, devices, total);
    const invoiceNumber = invoiceNumberIn(cycles[index]!, cycles, data.invoiceNumber);
    return { cycle, invoiceNumber, devices, ...extras, total, money: money[index]! };
  });
}

/** The visits that cost something, and so have an invoice or will get one. */
export function billedVisits(data: Repair): Visit[] {
  return visitsOf(data).filter(
    ({ total, devices }) => total !== 0 || devices.some(({ billableAmount }) => billableAmount > 0),
  );
}

type Left = Omit<Repair, 'fees' | 'discountAmount'> & { fees: number[]; discountAmount: number };

/**
 * The fees, discount and rounding that lead from the devices' prices to the total of a visit. They are removed from
 * `left`, so that the next visit does not get them again.
 */
function takeExtras(
  left: Left,
  devices: readonly DocumentedDevice[],
  total: number,
): Pick<Visit, 'fees' | 'discount' | 'rounding'> {
  const prices = sumOf(devices, ({ billableAmount }) => billableAmount);
  const tax = left.pricesIncludeTax ? 0 : sumOf(devices, ({ taxAmount }) => taxAmount);
  const rest = total - prices - tax;
  // As few fees as explain the total: a fee of a later visit must not change the invoice of this one.
  for (let count = 0; count <= left.fees.length; count++) {
    const fees = sumOf(left.fees.slice(0, count));
    const discount = discountOf(prices + fees, left);
    const rounding = rest - fees + discount;
    if (Math.abs(rounding) > Math.floor(left.roundTotalTo / 2)) continue;
    left.fees.splice(0, count);
    left.discountAmount -= Math.min(discount, left.discountAmount);
    return { fees, discount, rounding };
  }
  // The fees or the discount have changed since this visit was billed, so only the difference is known.
  return { fees: Math.max(0, rest), discount: Math.max(0, -rest), rounding: 0 };
}
