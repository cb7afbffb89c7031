import { mdiPlus, mdiWrenchOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { sameValue } from '#core/data/same-value.ts';
import { repairsInProgress } from '#core/l10n/counts/repairs.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { clockProvider } from '#core/time/clock.ts';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { NoResultsView } from '#core/ui/feedback/no-results-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { DataList } from '#core/ui/list/data-list.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { caseDeviceLine, caseDisplayReference } from '../../data/case-summary.ts';
import {
  activeCaseFilterProvider,
  activeCaseLayoutProvider,
  activeCaseLimitProvider,
  activeCaseSwimlaneProvider,
  CASES_PER_PAGE,
  everyActiveCase,
} from '../../data/lists/active-case-view.ts';
import { activeCaseCountProvider, activeCasesProvider } from '../../data/lists/case-lists.ts';
import { CaseCard } from '../../parts/case-card.tsx';
import { activeCaseColumns } from '../../parts/case-columns.tsx';
import { activeRepairs, newRepair as newRepairLabel } from '../../texts.ts';
import { askWhereToMove, moveCase } from '../moves/move-case.tsx';
import { CaseBoard } from './case-board.tsx';
import { CaseToolbar } from './case-toolbar.tsx';
import { LayoutChoice } from './layout-choice.tsx';
import { loadFailed } from './texts.ts';
import { useRowActions } from './use-row-actions.ts';

/** The workshop's main list: every open repair, as a table or as a board of its statuses. */
export function ActiveCasesScreen() {
  const t = useText();
  const navigator = useNavigator();
  const permissions = useWatch(currentPermissionsProvider);
  const count = useWatch(activeCaseCountProvider).data;
  const layout = useWatch(activeCaseLayoutProvider);
  const newRepair = {
    label: t(newRepairLabel),
    icon: mdiPlus,
    shortcut: 'N',
    onPress: () => navigator.push('/cases/new'),
    testId: 'cases-new',
  };
  return (
    <Page
      title={t(activeRepairs)}
      {...(count !== undefined && { count })}
      primary={permissions.has('cases.create') ? newRepair : undefined}
      extra={<LayoutChoice />}
      fill
    >
      <CaseToolbar />
      {layout === 'list' ? <CaseTable /> : <Board />}
    </Page>
  );
}

function CaseTable() {
  const container = useContainer();
  const now = container.read(clockProvider)();
  const repairs = useWatch(activeCasesProvider);
  const limit = useWatch(activeCaseLimitProvider);
  const { open, showActions } = useRowActions();
  const full = (repairs.data?.length ?? 0) >= limit;
  return (
    <DataList
      rows={repairs}
      rowId={(repair) => repair.id}
      columns={activeCaseColumns}
      rowHeight={56}
      card={(repair) => <CaseCard repair={repair} now={now} />}
      cardLabel={(repair) =>
        [caseDisplayReference(repair), repair.customerName, caseDeviceLine(repair)].filter(Boolean).join(', ')
      }
      onOpen={open}
      onMenu={showActions}
      onLoadMore={full ? () => container.set(activeCaseLimitProvider, limit + CASES_PER_PAGE) : undefined}
      whenEmpty={<NoCases />}
      whenFailed={<CasesFailed />}
      whenLoading={<Skeleton variant="list" count={6} testId="cases-loading" />}
      testId="cases-list"
    />
  );
}

function Board() {
  const container = useContainer();
  const now = container.read(clockProvider)();
  const repairs = useWatch(activeCasesProvider);
  const divide = useWatch(activeCaseSwimlaneProvider);
  const mayMove = useWatch(currentPermissionsProvider).has('cases.change_status');
  const { open, showActions } = useRowActions();
  if (repairs.status === 'error' && !repairs.data) return <CasesFailed />;
  if (!repairs.data) return <Skeleton variant="list" count={6} testId="cases-loading" />;
  if (repairs.data.length === 0) return <NoCases />;
  return (
    <CaseBoard
      repairs={repairs.data}
      divide={divide}
      now={now}
      onOpen={open}
      onMenu={showActions}
      onMove={mayMove ? (repair, to) => void moveCase(container, repair, to) : undefined}
      onAskMove={mayMove ? (repair) => void askWhereToMove(container, repair) : undefined}
    />
  );
}

function NoCases() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const filter = useWatch(activeCaseFilterProvider);
  const mayCreate = useWatch(currentPermissionsProvider).has('cases.create');
  if (!sameValue(filter, everyActiveCase)) {
    return (
      <NoResultsView
        query={filter.search}
        onClearFilters={() => container.set(activeCaseFilterProvider, everyActiveCase)}
        testId="cases-no-results"
      />
    );
  }
  const action = { label: t(newRepairLabel), icon: mdiPlus, onPress: () => navigator.push('/cases/new') };
  const title = t(repairsInProgress, { count: 0 });
  return (
    <StateView
      icon={mdiWrenchOutline}
      title={title}
      action={mayCreate ? action : undefined}
      testId="cases-empty"
    />
  );
}

function CasesFailed() {
  const t = useText();
  const container = useContainer();
  return (
    <LoadErrorView
      detail={t(loadFailed)}
      onRetry={() => container.refresh(activeCasesProvider)}
      testId="cases-load-error"
    />
  );
}
