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
  let feesLeft = data.fees;
  return data.cycles.map((cycle, index) => {
    const total = cycles[index]!.cost;
    const devices = data.devices.filter((device) => device.cycle === cycle.number && isGoingBack(device));
    const extras = extrasOf(devices, total, { ...data, fees: feesLeft });
    feesLeft = Math.max(0, feesLeft - extras.fees);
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

/**
 * What stands between the prices of the devices and the total. Fees and the discount are noted for the repair as a whole:
 * where they don't lead to what a visit cost, another one changed them, and what the total differs by says what they were.
 */
function extrasOf(
  devices: readonly DocumentedDevice[],
  total: number,
  data: Repair,
): Pick<Visit, 'fees' | 'discount' | 'rounding'> {
  const prices = sumOf(devices, ({ billableAmount }) => billableAmount);
  const tax = data.pricesIncludeTax ? 0 : sumOf(devices, ({ taxAmount }) => taxAmount);
  const { fees } = data;
  const discount = discountOf(prices + fees, data);
  const rest = total - prices - tax;
  const rounding = rest - fees + discount;
  if (Math.abs(rounding) < data.roundTotalTo) return { fees, discount, rounding };
  return { fees: Math.max(0, rest), discount: Math.max(0, -rest), rounding: 0 };
}
