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

/** Everything that people of the shop work with. */
export interface Workshop {
  readonly book: YearBook;
  readonly hours: OpeningHours;
  readonly prices: PriceList;
  readonly regulars: Regulars;
  readonly owned: OwnedDevices;
  readonly stock: StockRoom;
  readonly till: Till;
}

/** What was brought, what is wrong with it, and what its owner will say to the price. */
export interface Device {
  readonly owned: OwnedDevice;
  readonly problem: Problem;
  readonly price: number;
  readonly decision: 'accepted' | 'refused' | 'not_repairable';
}

/** What a repair is, whichever cycle it is in. */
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
  /** What has happened by now. */
  readonly moves: readonly Move[];
}

/** When a cycle came to a status, if it has. */
export function timeOf({ moves }: Cycle, status: CaseStatus): number | undefined {
  return moves.findLast(({ to }) => to === status)?.at;
}
