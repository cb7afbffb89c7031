import { shareOut } from '#core/money/booked-money.ts';
import { type Extras, explainTotal } from '#core/money/visit-bill.ts';
import {
  type CaseDocumentsData,
  type DocumentedCycle,
  type DocumentedDevice,
  type DocumentedPayment,
  isGoingBack,
} from './case-documents-data.ts';
import { costOfCycle, invoiceNumberIn } from './cycles.ts';

/** A cycle of a repair as its customer is billed for it: the prices of the devices, the total, and what was paid. */
export interface Visit extends Extras {
  readonly cycle: DocumentedCycle;
  /** Null until the server has confirmed that the devices have left. Until then the invoice is a pro forma. */
  readonly invoiceNumber: string | null;
  readonly devices: readonly DocumentedDevice[];
  readonly total: number;
  readonly money: readonly DocumentedPayment[];
}

type Repair = Pick<
  CaseDocumentsData,
  'cycles' | 'currentCycle' | 'devices' | 'payments' | 'billedTotal' | 'invoiceNumber'
>;

/** All visits of a repair, in order. */
export function visitsOf(data: Repair): Visit[] {
  const cycles = data.cycles.map((cycle) => ({ ...cycle, cost: costOfCycle(cycle, data) }));
  const money = shareOut(
    data.payments,
    cycles.map(({ cost }) => cost),
  );
  return cycles.map((cycle, index) => {
    const { terms, besides, extras, cost: total } = cycle;
    const devices = data.devices.filter((device) => device.cycle === cycle.number);
    return {
      cycle: data.cycles[index]!,
      invoiceNumber: invoiceNumberIn(cycle, cycles, data.invoiceNumber),
      devices: devices.filter(isGoingBack),
      ...(extras ?? explainTotal(total, devices, besides, terms)),
      total,
      money: money[index]!,
    };
  });
}

/** The visits that cost something, and so have an invoice or will get one. */
export function billedVisits(data: Repair): Visit[] {
  return visitsOf(data).filter(
    ({ total, devices }) => total !== 0 || devices.some(({ billableAmount }) => billableAmount > 0),
  );
}
