import {
  mdiOpenInNew,
  mdiPhoneOutline,
  mdiPlus,
  mdiSwapHorizontal,
  mdiTable,
  mdiViewAgendaOutline,
  mdiViewColumnOutline,
  mdiWrenchOutline,
} from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { repairsInProgress } from '#core/l10n/counts/repairs.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { callPhone } from '#core/phone/contact.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { clockProvider } from '#core/time/clock.ts';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { NoResultsView } from '#core/ui/feedback/no-results-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import { DataList } from '#core/ui/list/data-list.tsx';
import { showMenu } from '#core/ui/menu/show-menu.tsx';
import { Page } from '#core/ui/page/page.tsx';
import {
  activeCaseFilterProvider,
  activeCaseLayoutProvider,
  activeCaseLimitProvider,
  activeCaseSwimlaneProvider,
  CASES_PER_PAGE,
  everyActiveCase,
} from '../../data/active-case-view.ts';
import { activeCaseCountProvider, activeCasesProvider } from '../../data/case-lists.ts';
import { type CaseSummary, caseDeviceLine, caseDisplayReference } from '../../data/case-summary.ts';
import { hasMoves } from '../../moves/case-move.ts';
import { askWhereToMove, moveCase } from '../../moves/move-case.tsx';
import { CaseCard } from '../../parts/case-card.tsx';
import { activeCaseColumns } from '../../parts/case-columns.tsx';
import * as texts from '../../texts.ts';
import styles from './active-cases-screen.module.css';
import { CaseBoard } from './case-board.tsx';
import { CaseToolbar } from './case-toolbar.tsx';

/** The workshop's main list: every open repair, as a table or as a board of its statuses. */
export function ActiveCasesScreen() {
  const t = useText();
  const navigator = useNavigator();
  const permissions = useWatch(currentPermissionsProvider);
  const count = useWatch(activeCaseCountProvider).data;
  const layout = useWatch(activeCaseLayoutProvider);
  const newRepair = {
    label: t(texts.newRepair),
    icon: mdiPlus,
    shortcut: 'N',
    onPress: () => navigator.push('/cases/new'),
    testId: 'cases-new',
  };
  return (
    <Page
      title={t(texts.activeRepairs)}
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

function LayoutChoice() {
  const t = useText();
  const container = useContainer();
  const layout = useWatch(activeCaseLayoutProvider);
  const grouping = useWatch(activeCaseSwimlaneProvider);
  const hasLanes = useFormFactor() !== 'phone' && layout === 'board';
  return (
    <div className={styles.choices}>
      {hasLanes && (
        <SelectField
          label={t(texts.grouping)}
          hideLabel
          icon={mdiViewAgendaOutline}
          value={grouping}
          onChange={(value) => container.set(activeCaseSwimlaneProvider, value)}
          options={(['none', 'technician', 'priority'] as const).map((value) => ({
            value,
            label: t(texts.groupings[value]),
          }))}
          testId="cases-swimlane"
        />
      )}
      <SegmentedChoice
        label={t(texts.layout)}
        value={layout}
        onChange={(value) => container.set(activeCaseLayoutProvider, value)}
        options={[
          { value: 'list', label: t(texts.layouts.list), icon: mdiTable },
          { value: 'board', label: t(texts.layouts.board), icon: mdiViewColumnOutline },
        ]}
        testId="cases-layout"
      />
    </div>
  );
}

function CaseTable() {
  const container = useContainer();
  const now = container.read(clockProvider)();
  const repairs = useWatch(activeCasesProvider);
  const limit = useWatch(activeCaseLimitProvider);
  const { open, showActions } = useCaseActions();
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
  const { open, showActions } = useCaseActions();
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

/** What can be done with a repair from a list. */
function useCaseActions() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const mayMove = useWatch(currentPermissionsProvider).has('cases.change_status');

  const open = (repair: CaseSummary) => void navigator.push(`/cases/${repair.id}`);

  function showActions(repair: CaseSummary, at?: { x: number; y: number }): void {
    const { customerPhone: phone } = repair;
    const actions = [
      {
        label: t(texts.rowActions.open),
        icon: mdiOpenInNew,
        onPress: () => open(repair),
        testId: 'case-context-open',
      },
      mayMove &&
        hasMoves(repair.status) && {
          label: t(texts.rowActions.move),
          icon: mdiSwapHorizontal,
          onPress: () => askWhereToMove(container, repair),
          testId: 'case-context-move',
        },
      phone && {
        label: t(texts.rowActions.call),
        icon: mdiPhoneOutline,
        onPress: () => callPhone(container, phone),
        testId: 'case-context-call',
      },
    ];
    showMenu(container, {
      title: caseDisplayReference(repair),
      actions: actions.filter((action) => action instanceof Object),
      at,
    });
  }

  return { open, showActions };
}

function NoCases() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const filter = useWatch(activeCaseFilterProvider);
  const mayCreate = useWatch(currentPermissionsProvider).has('cases.create');
  if (filter !== everyActiveCase) {
    return (
      <NoResultsView
        query={filter.search}
        onClearFilters={() => container.set(activeCaseFilterProvider, everyActiveCase)}
        testId="cases-no-results"
      />
    );
  }
  const action = { label: t(texts.newRepair), icon: mdiPlus, onPress: () => navigator.push('/cases/new') };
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
      detail={t(texts.loadFailed)}
      onRetry={() => container.refresh(activeCasesProvider)}
      testId="cases-load-error"
    />
  );
}
