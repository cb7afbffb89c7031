import { sumOf } from '#core/data/group-by.ts';
import { discountOf } from '#core/money/discount.ts';
import {
  billedDevices,
  type CaseDocumentsData,
  type DocumentedDevice,
  type DocumentedPayment,
  deliveredDevices,
  realPayments,
} from './case-documents-data.ts';
import { currentCycleOf, currentTotal, isOfCurrentCycle } from './cycles.ts';

/** What a bill adds up, from the price of each device to what was paid. */
export interface Account {
  readonly devices: readonly DocumentedDevice[];
  readonly fees: number;
  readonly discount: number;
  readonly rounding: number;
  readonly total: number;
  readonly payments: readonly DocumentedPayment[];
  readonly paidTotal: number;
  /** What of the payments the repair did not need: it is its customer's credit. */
  readonly credited: number;
  /** What the shop has given up to be paid. */
  readonly writtenOff: number;
}

/** All that the customer ever had to pay for a repair. */
export function wholeAccount(data: CaseDocumentsData): Account {
  const { roundingAdjustment: rounding, billedTotal: total } = data;
  const devices = billedDevices(data);
  const prices = sumOf(devices, ({ billableAmount }) => billableAmount);
  const discount = discountOf(prices + data.fees, data);
  const tax = data.pricesIncludeTax ? 0 : sumOf(devices, ({ taxAmount }) => taxAmount);
  // What was added for a visit that was cancelled is not due.
  const fees = Math.max(0, Math.min(data.fees, total - rounding - tax - prices + discount));
  const money = moneyOf(data.payments);
  return {
    devices,
    fees,
    discount,
    rounding,
    total,
    ...money,
    paidTotal: data.paidTotal - money.writtenOff,
  };
}

/** What the devices that go back this time cost, and what was paid of it. */
export function currentAccount(data: CaseDocumentsData): Account {
  if (currentCycleOf(data).number === 1) return wholeAccount(data);
  const devices = deliveredDevices(data);
  const total = currentTotal(data);
  const tax = data.pricesIncludeTax ? 0 : sumOf(devices, ({ taxAmount }) => taxAmount);
  // Fees and discounts are those of the repair. What this time has of them is what the total differs by.
  const rest = total - tax - sumOf(devices, ({ billableAmount }) => billableAmount);
  const money = moneyOf(data.payments.filter(({ receivedAt }) => isOfCurrentCycle(data, receivedAt)));
  return {
    devices,
    total,
    ...money,
    fees: Math.max(0, rest),
    discount: Math.max(0, -rest),
    rounding: 0,
    paidTotal: sumOf(money.payments, ({ amount }) => amount) - money.credited,
  };
}

function moneyOf(all: readonly DocumentedPayment[]) {
  const payments = realPayments(all);
  const sum = (some: readonly DocumentedPayment[]) => sumOf(some, ({ amount }) => amount);
  return {
    payments,
    credited: sumOf(payments, ({ credited }) => credited),
    writtenOff: sum(all) - sum(payments),
  };
}
