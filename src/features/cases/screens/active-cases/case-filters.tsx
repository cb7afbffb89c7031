import { type CaseStatus, caseStatuses, openStatuses } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import type { ListInUse } from '#core/shop/use-filtered-list.ts';
import { FilterChips } from '#core/ui/chips/filter-chips.tsx';
import { FilterMenu } from '#core/ui/chips/filter-menu.tsx';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import type { CaseSummary } from '../../data/case-summary.ts';
import {
  type ActiveCaseFilter,
  activeCaseLayoutProvider,
  activeCaseSwimlaneProvider,
} from '../../data/lists/active-case-view.ts';
import { uncollectedCaseCountProvider, uncollectedDaysSetting } from '../../data/lists/active-cases.ts';
import styles from './case-filters.module.css';
import * as texts from './texts.ts';

type View = keyof typeof texts.viewNames;

interface CaseFiltersProps {
  list: ListInUse<ActiveCaseFilter, CaseSummary>;
}

/**
 * The filters above the open repairs. The board has a column for each status, so there the status filter only shows
 * what the table was filtered by, to be cleared.
 */
export function CaseFilters({ list: { filter, change } }: CaseFiltersProps) {
  const t = useText();
  const container = useContainer();
  const layout = useWatch(activeCaseLayoutProvider);
  const statuses = openStatuses.filter((status) => layout === 'list' || filter.statuses.has(status));
  const uncollected = useWatch(uncollectedCaseCountProvider).data;

  const choose = (next: ReadonlySet<View>) =>
    change({
      overdue: next.has('overdue'),
      withBalance: next.has('balance'),
      urgent: next.has('urgent'),
      mine: next.has('mine'),
      uncollectedDays: next.has('uncollected') ? container.read(uncollectedDaysSetting) : undefined,
    });
  const labelOf = (view: View) =>
    t(texts.viewNames[view]) +
    (view === 'uncollected' && uncollected !== undefined ? ` (${uncollected})` : '');

  return (
    <>
      <FilterChips<View>
        label={t(texts.views)}
        options={(Object.keys(texts.viewNames) as View[]).map((value) => ({ value, label: labelOf(value) }))}
        selected={chosenViews(filter)}
        onChange={choose}
      />
      {layout === 'board' && <Grouping />}
      {statuses.length > 0 && (
        <>
          <span className={styles.newLine} />
          <FilterChips<CaseStatus>
            options={statuses.map((value) => ({ value, label: t(caseStatuses.labels[value]) }))}
            selected={filter.statuses}
            onChange={(statuses) => change({ statuses })}
          />
        </>
      )}
    </>
  );
}

/** Divides the board into lanes. On a phone there are none. */
function Grouping() {
  const t = useText();
  const container = useContainer();
  const grouping = useWatch(activeCaseSwimlaneProvider);
  if (useFormFactor() === 'phone') return null;
  return (
    <FilterMenu
      label={t(texts.grouping)}
      noneLabel={t(texts.groupings.none)}
      options={(['technician', 'priority'] as const).map((value) => ({
        value,
        label: t(texts.groupings[value]),
      }))}
      value={grouping === 'none' ? undefined : grouping}
      onChange={(value) => container.set(activeCaseSwimlaneProvider, value ?? 'none')}
      testId="cases-swimlane"
    />
  );
}

function chosenViews(filter: ActiveCaseFilter): ReadonlySet<View> {
  const on: Record<View, boolean> = {
    mine: filter.mine,
    overdue: filter.overdue,
    balance: filter.withBalance,
    urgent: filter.urgent,
    uncollected: filter.uncollectedDays !== undefined,
  };
  return new Set((Object.keys(on) as View[]).filter((view) => on[view]));
}
