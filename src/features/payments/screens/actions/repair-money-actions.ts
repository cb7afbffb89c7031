import { mdiCashOff, mdiUndo } from '@mdi/js';
import { useWatch } from '#core/providers/react.tsx';
import { type RecordAction, useRecordActions } from '#core/ui/actions/record-actions.ts';
import type { PageAction } from '#core/ui/page/page-action.ts';
import { needsConnection } from '../../components/server-needed-notice.tsx';
import type { CaseBalance } from '../../data/case-balance.ts';
import { refundableProvider } from '../../data/refundable.ts';
import { canWriteOff } from '../../data/write-off.ts';
import { refundOnCase, writeOffCase } from '../corrections/repair-corrections.tsx';
import { refund, writeOffRest } from '../corrections/texts.ts';

interface RepairMoney extends CaseBalance {
  readonly refundable: number;
}

const repairMoneyActions = {
  refund: {
    label: refund,
    icon: mdiUndo,
    intent: 'warning',
    needs: ['payments.refund'],
    fits: ({ refundable }) => refundable > 0,
    offline: needsConnection,
    run: refundOnCase,
  },
  writeOff: {
    label: writeOffRest,
    icon: mdiCashOff,
    intent: 'danger',
    needs: ['payments.write_off'],
    fits: canWriteOff,
    offline: needsConnection,
    run: writeOffCase,
  },
} satisfies Record<string, RecordAction<RepairMoney>>;

/**
 * The refund and the write-off of a repair, as far as they are possible now. `place` is the prefix of their test ids.
 */
export function useRepairMoneyActions(repair: CaseBalance | undefined, place: string): PageAction[] {
  const { status, data: refundable } = useWatch(refundableProvider(repair?.caseId ?? ''));
  const offer = useRecordActions(repairMoneyActions);
  // Both at once: a refund that came in later would take the place of the write-off.
  const isRead = refundable !== undefined || status !== 'loading';
  return repair && isRead
    ? offer(
        { ...repair, refundable: refundable ?? 0 },
        { refund: `${place}-refund`, writeOff: `${place}-write-off` },
      )
    : [];
}
