import { type CaseStatus, caseStatuses, openStatuses } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import type { ListInUse } from '#core/shop/use-filtered-list.ts';
import { FilterChips } from '#core/ui/chips/filter-chips.tsx';
import type { CaseSummary } from '../../data/case-summary.ts';
import { type ActiveCaseFilter, activeCaseLayoutProvider } from '../../data/lists/active-case-view.ts';
import { uncollectedCaseCountProvider, uncollectedDaysSetting } from '../../data/lists/active-cases.ts';
import styles from './case-filters.module.css';
import { viewNames, views } from './texts.ts';

type View = keyof typeof viewNames;

interface CaseFiltersProps {
  list: ListInUse<ActiveCaseFilter, CaseSummary>;
}

/** Filters the open repairs. The board shows all statuses side by side: it only says which the table was filtered by. */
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
    t(viewNames[view]) + (view === 'uncollected' && uncollected !== undefined ? ` (${uncollected})` : '');

  return (
    <>
      <FilterChips<View>
        label={t(views)}
        options={(Object.keys(viewNames) as View[]).map((value) => ({ value, label: labelOf(value) }))}
        selected={chosenViews(filter)}
        onChange={choose}
      />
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
