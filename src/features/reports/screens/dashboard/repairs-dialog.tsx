import { useNavigator } from '#core/navigation/navigator.ts';
import { type Container, useWatch } from '#core/providers/index.ts';
import { nowProvider } from '#core/time/now.ts';
import { DataList } from '#core/ui/list/data-list.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { CaseCard, casePath } from '#features/cases/index.ts';
import { type RepairSet, repairSetProvider } from '../../data/dashboard/repair-sets.ts';

/** As many as anybody looks through; the figure itself counts all. */
const MOST = 500;

/** Shows the repairs that a figure counts. */
export function showRepairs(container: Container, set: RepairSet, title: string): void {
  const options = { fullScreenOnPhone: true, sidePanelOnWide: true };
  void showModal(container, <RepairsDialog set={set} title={title} />, options);
}

function RepairsDialog({ set, title }: { set: RepairSet; title: string }) {
  const navigator = useNavigator();
  const close = useClose();
  const now = useWatch(nowProvider);
  const repairs = useWatch(repairSetProvider({ set, limit: MOST }));
  const open = (id: string) => {
    close();
    void navigator.push(casePath(id));
  };
  return (
    <ModalScaffold title={`${title} (${repairs.data?.count ?? 0})`}>
      <DataList
        rows={repairs.data ? repairs.data.first : { status: 'loading' }}
        rowId={({ id }) => id}
        columns={[]}
        card={(repair) => <CaseCard repair={repair} now={now} />}
        onOpen={({ id }) => open(id)}
        embedded
        testId="dashboard-repairs"
      />
    </ModalScaffold>
  );
}
