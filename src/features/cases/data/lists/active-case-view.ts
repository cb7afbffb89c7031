import type { CaseStatus } from '#core/codes/cases.ts';
import { state } from '#core/providers/index.ts';

// What the page of the active repairs shows, and how. It lasts until the app is closed.

export interface ActiveCaseFilter {
  readonly search: string;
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

export const activeCaseFilterProvider = state('activeCaseFilter', () => everyActiveCase);

export const activeCaseLayoutProvider = state<'list' | 'board'>('activeCaseLayout', () => 'list');

/** What divides the board into lanes. */
export const activeCaseSwimlaneProvider = state<'none' | 'technician' | 'priority'>(
  'activeCaseSwimlane',
  () => 'none',
);

export const CASES_PER_PAGE = 500;

/** How many repairs the list loads; another filter begins with one page again. */
export const activeCaseLimitProvider = state('activeCaseLimit', (ref) => {
  ref.watch(activeCaseFilterProvider);
  return CASES_PER_PAGE;
});
