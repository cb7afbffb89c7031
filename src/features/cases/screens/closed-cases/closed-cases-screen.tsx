/*
 * Puts together the list page of closed repairs, as table columns and as cards. `useFilteredList`
 * holds the rows and the filter, and the chips write the chosen outcome back into it. Opening a
 * row and showing its menu come from the hook that the active repairs use. The permission decides
 * whether the table has a reopen column, while each button judges its own repair.
 */
import { mdiHistory } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { type CaseStatus, caseStatuses, closedStatuses } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { useFilteredList } from '#core/shop/use-filtered-list.ts';
import { nowProvider } from '#core/time/now.ts';
import { ChoiceChips } from '#core/ui/chips/filter-chips.tsx';
import { ListPage } from '#core/ui/list/list-page.tsx';
import { CaseCard } from '../../components/case-card.tsx';
import { closedCaseColumns } from '../../components/case-columns.tsx';
import { closedCaseExport } from '../../data/lists/case-export.ts';
import { closedCases } from '../../data/lists/closed-cases.ts';
import { columnTitles, repairsNotLoaded } from '../../texts.ts';
import { useRowActions } from '../active-cases/use-row-actions.ts';
import { ReopenButton, reopenColumn } from './reopen-column.tsx';
import * as texts from './texts.ts';

/**
 * Built once outside the component, so the page gets the same array on each render.
 */
const reopenableCases = [...closedCaseColumns, reopenColumn];

/** The closed repairs. If a device comes back, its repair is reopened from here. */
export function ClosedCasesScreen() {
  const t = useText();
  // One watched time goes to all cards, so they reckon from the same moment.
  const now = useWatch(nowProvider);
  const list = useFilteredList(closedCases);
  // Concerns the column as a whole, which would take up room without a single button for members
  // who may not reopen. The cards need no such test, since `ReopenButton` draws nothing where it
  // is not allowed.
  const mayReopen = useWatch(currentPermissionsProvider).has('cases.reopen');
  const { open, showActions } = useRowActions();
  return (
    <ListPage
      name="history"
      list={list}
      title={t(texts.title)}
      searchHint={t(texts.searchHint)}
      filters={
        <ChoiceChips<CaseStatus>
          label={t(columnTitles.outcome)}
          options={closedStatuses.map((value) => ({ value, label: t(caseStatuses.labels[value]) }))}
          value={list.filter.outcome}
          onChange={(outcome) => list.change({ outcome })}
        />
      }
      columns={mayReopen ? reopenableCases : closedCaseColumns}
      exported={closedCaseExport}
      rowHeight={56}
      card={(repair) => <CaseCard repair={repair} now={now} />}
      cardAction={(repair) => <ReopenButton repair={repair} />}
      onOpen={open}
      onMenu={showActions}
      empty={{ icon: mdiHistory, title: t(texts.noRepairs), message: t(texts.whatIsHere) }}
      loadFailed={t(repairsNotLoaded)}
    />
  );
}

// Names what this screen reads, for code outside the component. It must be kept in step with the
// list passed to `useFilteredList`. As a function, it looks the values up when called and not when
// the module loads.
ClosedCasesScreen.reads = () => [closedCases.rows, closedCases.totals];
