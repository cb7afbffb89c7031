import { type CaseStatus, caseStatuses, openStatuses } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { FilterChips } from '#core/ui/chips/filter-chips.tsx';
import { SearchField } from '#core/ui/fields/search-field.tsx';
import { ListToolbar } from '#core/ui/list/list-toolbar.tsx';
import {
  type ActiveCaseFilter,
  activeCaseFilterProvider,
  activeCaseLayoutProvider,
  everyActiveCase,
} from '../../data/lists/active-case-view.ts';
import { uncollectedCaseCountProvider, uncollectedDaysProvider } from '../../data/lists/case-lists.ts';
import styles from './case-toolbar.module.css';
import { searchHint, viewNames, views } from './texts.ts';

type View = keyof typeof viewNames;

/** Searches and filters the open repairs. The board needs no status filter: it shows them all side by side. */
export function CaseToolbar() {
  const t = useText();
  const container = useContainer();
  const filter = useWatch(activeCaseFilterProvider);
  const isList = useWatch(activeCaseLayoutProvider) === 'list';
  const uncollected = useWatch(uncollectedCaseCountProvider).data;
  const change = (changed: Partial<ActiveCaseFilter>) =>
    container.set(activeCaseFilterProvider, (current) => ({ ...current, ...changed }));

  const chosen = chosenViews(filter);
  const choose = (next: ReadonlySet<View>) =>
    change({
      overdue: next.has('overdue'),
      withBalance: next.has('balance'),
      urgent: next.has('urgent'),
      mine: next.has('mine'),
      uncollectedDays: next.has('uncollected') ? container.read(uncollectedDaysProvider) : undefined,
    });
  const labelOf = (view: View) =>
    t(viewNames[view]) + (view === 'uncollected' && uncollected !== undefined ? ` (${uncollected})` : '');

  return (
    <ListToolbar
      search={
        <SearchField
          label={t(searchHint)}
          value={filter.search}
          onSearch={(search) => change({ search })}
          testId="cases-search"
        />
      }
      filters={
        <>
          <FilterChips<View>
            label={t(views)}
            options={(Object.keys(viewNames) as View[]).map((value) => ({ value, label: labelOf(value) }))}
            selected={chosen}
            onChange={choose}
          />
          {isList && (
            <>
              <span className={styles.newLine} />
              <FilterChips<CaseStatus>
                options={openStatuses.map((value) => ({ value, label: t(caseStatuses.labels[value]) }))}
                selected={filter.statuses}
                onChange={(statuses) => change({ statuses })}
              />
            </>
          )}
        </>
      }
      activeFilters={chosen.size + (isList ? filter.statuses.size : 0) + (filter.search ? 1 : 0)}
      onClearFilters={() => container.set(activeCaseFilterProvider, everyActiveCase)}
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
