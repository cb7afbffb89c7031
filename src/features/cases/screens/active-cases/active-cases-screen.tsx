/*
 * Shows the open repairs in a list page and connects it to filters, selection, export, a quick
 * view and the actions for a row. The filtered list supplies rows and totals, and the chosen
 * layout decides whether the page draws its table or gets a board to draw instead. Opening a
 * repair goes through the row actions, while showing one only stores its id, which brings up the
 * quick view. The member's permissions decide whether the button for a new repair and the ways to
 * change a status are there.
 */
import { mdiPlus, mdiSendOutline, mdiWrenchOutline } from '@mdi/js';
import { useState } from 'react';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { repairsInProgress } from '#core/l10n/counts/repairs.ts';
import { useText } from '#core/l10n/language.ts';
import { repairs } from '#core/l10n/words.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useFilteredList } from '#core/shop/use-filtered-list.ts';
import { nowProvider } from '#core/time/now.ts';
import { ListPage } from '#core/ui/list/list-page.tsx';
import { useShortcuts } from '#core/ui/page/use-shortcuts.ts';
import { waitingMessageCountProvider } from '#features/messages/data/index.ts';
import { messagesToSend, messagesToSendPath } from '#features/messages/index.ts';
import { CaseCard } from '../../components/case-card.tsx';
import { activeCaseColumns } from '../../components/case-columns.tsx';
import { activeCaseLayoutProvider, activeCaseSwimlaneProvider } from '../../data/lists/active-case-view.ts';
import { activeCases, uncollectedCaseCountProvider } from '../../data/lists/active-cases.ts';
import { activeCaseExport } from '../../data/lists/case-export.ts';
import { newCasePath } from '../../paths.ts';
import { activeRepairs, newRepair as newRepairLabel, repairsNotLoaded } from '../../texts.ts';
import { askWhereToMove, moveCase } from '../moves/move-case.tsx';
import type { BoardRepairs } from './board-column.tsx';
import { CaseBoard } from './case-board.tsx';
import { CaseFilters } from './case-filters.tsx';
import { LayoutChoice } from './layout-choice.tsx';
import { moveColumn } from './move-column.tsx';
import { QuickView } from './quick-view.tsx';
import { SampleBanner } from './sample/sample-banner.tsx';
import { useFirstRepair } from './sample/use-first-repair.ts';
import { useSelection } from './several/use-selection.tsx';
import { searchHint } from './texts.ts';
import { useRowActions } from './use-row-actions.ts';

/**
 * Built once outside the component, so that the table gets the same array at each render.
 */
const movableCases = [...activeCaseColumns, moveColumn];

/** The workshop's main list: every open repair, as a table or as a board of its statuses. */
export function ActiveCasesScreen() {
  const t = useText();
  const now = useWatch(nowProvider);
  const list = useFilteredList(activeCases);
  const layout = useWatch(activeCaseLayoutProvider);
  // Decides about the column for moving a repair in the table. `Board` asks for the same
  // permission itself.
  const mayMove = useWatch(currentPermissionsProvider).has('cases.change_status');
  const newRepair = useNewRepair();
  // Its result is spread into the empty state, so what it offers appears only when there are no
  // repairs to list.
  const firstRepair = useFirstRepair(newRepair);
  const toSend = useMessagesToSend();
  const { open, showActions } = useRowActions();
  // Selecting several repairs belongs to the table, so the second argument is false on the board.
  // Until the rows are loaded there is nothing to select from.
  const selecting = useSelection(list.rows.data ?? [], layout === 'list');
  // Holds the id and not the repair, so the quick view is not tied to a row as it was when
  // clicked.
  const [viewed, setViewed] = useState<string>();
  const closeView = () => setViewed(undefined);
  // Escape gets a handler only while a repair is being viewed.
  useShortcuts({ Escape: viewed === undefined ? undefined : closeView });
  return (
    <ListPage
      name="cases"
      list={list}
      title={t(activeRepairs)}
      shortTitle={t(repairs)}
      primary={newRepair}
      {...(toSend && { actions: [toSend] })}
      {...(selecting.overflow && { overflow: selecting.overflow })}
      extra={<LayoutChoice />}
      searchHint={t(searchHint)}
      filters={<CaseFilters list={list} />}
      onClearFilters={list.isFiltered ? list.clear : undefined}
      columns={mayMove && !selecting.list ? movableCases : activeCaseColumns}
      exported={activeCaseExport}
      rowHeight={56}
      card={(repair) => <CaseCard repair={repair} now={now} />}
      onOpen={open}
      onShow={({ id }) => setViewed(id)}
      activeId={viewed}
      detail={({ id }) => <QuickView caseId={id} onClose={closeView} />}
      onMenu={showActions}
      {...selecting.list}
      footer={selecting.bar}
      notice={<SampleBanner />}
      empty={{ icon: mdiWrenchOutline, title: t(repairsInProgress, { count: 0 }), ...firstRepair }}
      loadFailed={t(repairsNotLoaded)}
    >
      {layout === 'board'
        ? (repairs) => (
            <Board repairs={repairs} counts={list.totals?.board ?? []} showAll={list.loadAll} now={now} />
          )
        : undefined}
    </ListPage>
  );
}

// Names the providers of loaded data, but not those of choices and permissions such as the layout.
// As a function it looks them up when called, not while the modules are still loading.
ActiveCasesScreen.reads = () => [
  activeCases.rows,
  activeCases.totals,
  uncollectedCaseCountProvider,
  waitingMessageCountProvider,
];

/** Messages to customers that are prepared but not sent. */
function useMessagesToSend() {
  const t = useText();
  const navigator = useNavigator();
  // While the count is loading or has failed it is taken as 0, so the action appears only once
  // messages are known to wait.
  const count = useWatch(waitingMessageCountProvider).data ?? 0;
  // The screen leaves `actions` out entirely in this case, instead of passing a list with
  // undefined in it.
  if (count === 0) return undefined;
  return {
    label: `${t(messagesToSend)} (${count})`,
    icon: mdiSendOutline,
    onPress: () => navigator.push(messagesToSendPath),
    testId: 'cases-to-send',
  };
}

function useNewRepair() {
  const t = useText();
  const navigator = useNavigator();
  const mayCreate = useWatch(currentPermissionsProvider).has('cases.create');
  // Without the permission there is no button and no shortcut either, since both come from this
  // one object.
  if (!mayCreate) return undefined;
  return {
    label: t(newRepairLabel),
    icon: mdiPlus,
    shortcut: 'N',
    onPress: () => navigator.push(newCasePath),
    testId: 'cases-new',
  };
}

/**
 * A component of its own, so that the division into swimlanes is watched only while the board is
 * shown.
 */
function Board(shown: Pick<BoardRepairs, 'repairs' | 'counts' | 'showAll' | 'now'>) {
  const container = useContainer();
  const divide = useWatch(activeCaseSwimlaneProvider);
  // Without this permission both ways to move stay undefined. The columns take that as the sign to
  // make no card draggable and to show no button for moving.
  const mayMove = useWatch(currentPermissionsProvider).has('cases.change_status');
  const { open, showActions } = useRowActions();
  return (
    <CaseBoard
      {...shown}
      divide={divide}
      onOpen={open}
      onMenu={showActions}
      onMove={mayMove ? (repair, to) => void moveCase(container, repair, to) : undefined}
      onAskMove={mayMove ? (repair) => void askWhereToMove(container, repair) : undefined}
    />
  );
}
