import type { CaseStatus } from '#core/codes/cases.ts';
import type { ListFilter } from '#core/shop/filtered-list.ts';
import { memberState } from '#core/shop/member-state.ts';

// What the page of the active repairs shows, and how. It lasts until another member takes over.

export interface ActiveCaseFilter extends ListFilter {
  /** None stands for every open status. */
  readonly statuses: ReadonlySet<CaseStatus>;
  /** Only those that are the viewer's to do, whoever that is by then. */
  readonly mine: boolean;
  readonly urgent: boolean;
  readonly overdue: boolean;
  readonly withBalance: boolean;
  /** Only devices that have waited for their owner longer than this. */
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
