import type { CaseStatus } from '#core/codes/cases.ts';
import type { ListFilter } from '#core/shop/filtered-list.ts';
import { memberState } from '#core/shop/member-state.ts';

// What the page of active repairs shows, and how. It is forgotten when another member takes over the device.

export interface ActiveCaseFilter extends ListFilter {
  /** An empty set stands for all open statuses. */
  readonly statuses: ReadonlySet<CaseStatus>;
  /** Only repairs that are assigned to the member who looks. */
  readonly mine: boolean;
  readonly urgent: boolean;
  readonly overdue: boolean;
  readonly withBalance: boolean;
  /** Only repaired devices that nobody has collected for more than this many days. */
  readonly uncollectedDays: number | undefined;
}

export const everyActiveCase: ActiveCaseFilter = {
  search: '',
  statuses: new Set(),
  mine: false,
  urgent: false,
  overdue: false,
  withBalance: false,
  uncollectedDays: undefined,
};

export const activeCaseLayoutProvider = memberState<'list' | 'board'>('activeCaseLayout', () => 'list');

/** What divides the board into lanes. */
export const activeCaseSwimlaneProvider = memberState<'none' | 'technician' | 'priority'>(
  'activeCaseSwimlane',
  () => 'none',
);
