import type { CaseStatus } from '#core/codes/cases.ts';
import type { Problem } from './catalogue.ts';
import type { OpeningHours } from './opening-hours.ts';
import type { OwnedDevice, OwnedDevices } from './owned-devices.ts';
import type { PriceList } from './price-list.ts';
import type { Regulars } from './regulars.ts';
import type { Move } from './repair-life.ts';
import type { StockRoom } from './stock-room.ts';
import type { Till } from './till.ts';
import type { YearBook } from './year-book.ts';

/** Everything that the generators of sample data share. */
export interface Workshop {
  readonly book: YearBook;
  readonly hours: OpeningHours;
  readonly prices: PriceList;
  readonly regulars: Regulars;
  readonly owned: OwnedDevices;
  readonly stock: StockRoom;
  readonly till: Till;
}

/** A device in a repair, its faults, and the customer's answer to the price. */
export interface Device {
  readonly owned: OwnedDevice;
  readonly problem: Problem;
  readonly price: number;
  readonly decision: 'accepted' | 'refused' | 'not_repairable';
}

/** What stays the same in all cycles of a repair. */
export interface Repair {
  readonly id: string;
  readonly reference: string;
  readonly branchId: string;
  readonly customerId: string;
  readonly technicianId: string;
  readonly devices: readonly Device[];
}

export interface Cycle {
  readonly number: number;
  readonly openedAt: number;
  /** The changes of status until now. */
  readonly moves: readonly Move[];
}

/** When a cycle reached a status. Undefined if it has not. */
export function timeOf({ moves }: Cycle, status: CaseStatus): number | undefined {
  return moves.findLast(({ to }) => to === status)?.at;
}
