import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { showMore } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import type { Container } from '#core/providers/index.ts';
import { useWatch } from '#core/providers/react.tsx';
import { nowProvider } from '#core/time/now.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { DataList } from '#core/ui/list/data-list.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { CaseCard, casePath } from '#features/cases/index.ts';
import { type RepairSet, repairSetProvider } from '../../data/dashboard/repair-sets.ts';

const PAGE = 200;

/** Opens the list of repairs that a figure counts. */
export function showRepairs(container: Container, set: RepairSet, title: string): void {
  const options = { fullScreenOnPhone: true, sidePanelOnWide: true };
  void showModal(container, <RepairsDialog set={set} title={title} />, options);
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

/** The list of repairs in the dialog. Choosing one closes the dialog. */
export function RepairsOfSet({ set }: { set: RepairSet }) {
  const t = useText();
  const navigator = useNavigator();
  const close = useClose();
  const now = useWatch(nowProvider);
  const [limit, setLimit] = useState(PAGE);
  const shorter = useWatch(repairSetProvider({ set, limit: Math.max(PAGE, limit - PAGE) })).data;
  // Keeps showing the shorter list while a longer one is read.
  const repairs = useWatch(repairSetProvider({ set, limit })).data ?? shorter;
  const open = (id: string) => {
    close();
    void navigator.push(casePath(id));
  };
  return (
    <Stack>
      <DataList
        rows={repairs ? repairs.first : { status: 'loading' }}
        rowId={({ id }) => id}
        columns={[]}
        card={(repair) => <CaseCard repair={repair} now={now} />}
        onOpen={({ id }) => open(id)}
        embedded
        testId="dashboard-repairs"
      />
      {repairs && repairs.count > repairs.first.length && (
        <IntentButton
          label={t(showMore)}
          variant="outline"
          onPress={() => setLimit(repairs.first.length + PAGE)}
          testId="dashboard-repairs-more"
        />
      )}
    </Stack>
  );
}
