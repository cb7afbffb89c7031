/*
 * Shows the repairs that a dashboard figure counts, in a dialog titled with the figure and its
 * count. Opening goes through showOverDashboard, so that the list can be opened again when
 * somebody returns from one of its repairs. The list itself is exported apart from the dialog,
 * because the dialog of unpaid amounts shows it below its sales.
 */
import { useFormats } from '#core/l10n/use-formats.ts';
import { mayOpenProvider } from '#core/navigation/may-open.ts';
import type { Container } from '#core/providers/index.ts';
import { useWatch } from '#core/providers/react.tsx';
import { nowProvider } from '#core/time/now.ts';
import { DataList } from '#core/ui/list/data-list.tsx';
import { usePortion } from '#core/ui/list/use-portion.ts';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { activeCasesPath, CaseCard, casePath } from '#features/cases/index.ts';
import { type RepairSet, repairSetProvider } from '../../data/dashboard/repair-sets.ts';
import { showOverDashboard, useOpenEntry } from './list-over-dashboard.tsx';

const PAGE = 200;

/** Opens the list of repairs that a figure counts. */
export function showRepairs(container: Container, set: RepairSet, title: string): void {
  showOverDashboard(container, <RepairsDialog set={set} title={title} />);
}

function RepairsDialog({ set, title }: { set: RepairSet; title: string }) {
  const format = useFormats();
  const repairs = useWatch(repairSetProvider({ set, limit: PAGE })).data;
  return (
    <ModalScaffold title={repairs ? `${title} (${format.quantity(repairs.count)})` : title}>
      <RepairsOfSet set={set} />
    </ModalScaffold>
  );
}

/**
 * Render it within showOverDashboard: useOpenEntry takes the list to reopen from that context, and
 * without it there is nothing to come back to.
 */
export function RepairsOfSet({ set }: { set: RepairSet }) {
  const now = useWatch(nowProvider);
  const open = useOpenEntry();
  // The watched value is a function that is asked about a path. It is asked once, for the list of
  // active cases, and a refusal leaves all rows without a link.
  const seesRepairs = useWatch(mayOpenProvider)(activeCasesPath);
  return (
    <DataList
      rows={usePortion(PAGE, (limit) => repairSetProvider({ set, limit }))}
      rowId={({ id }) => id}
      columns={[]}
      card={(repair) => <CaseCard repair={repair} now={now} />}
      onOpen={seesRepairs ? ({ id }) => open(casePath(id)) : undefined}
      embedded
      testId="dashboard-repairs"
    />
  );
}
