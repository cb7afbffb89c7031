/*
 * Builds the refund and write-off actions for a repair. An entry is `false` when the member lacks
 * the permission or there is nothing to correct, so the caller has to skip such entries. Pressing
 * an action passes the container and the repair on to the correction screens.
 */
import { mdiCashOff, mdiUndo } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import type { CaseBalance } from '../data/case-balance.ts';
import { refundableProvider } from '../data/refundable.ts';
import { canWriteOff } from '../data/write-off.ts';
import { refundOnCase, writeOffCase } from '../screens/corrections/repair-corrections.ts';
import { refund, writeOffRest } from '../screens/corrections/texts.ts';
import type { MoneyAction } from './money-actions.tsx';

/** What this member can put right about the money of a repair. */
export function useRepairCorrections(repair: CaseBalance, testId: string): (MoneyAction | false)[] {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  // While the refundable sum is not there yet, it counts as 0, so the refund stays hidden instead
  // of being offered for an unknown amount.
  const refundable = useWatch(refundableProvider(repair.caseId)).data ?? 0;
  return [
    permissions.has('payments.refund') &&
      refundable > 0 && {
        label: t(refund),
        icon: mdiUndo,
        intent: 'warning',
        onPress: () => refundOnCase(container, repair),
        testId: `${testId}-refund`,
      },
    permissions.has('payments.write_off') &&
      canWriteOff(repair) && {
        label: t(writeOffRest),
        icon: mdiCashOff,
        intent: 'danger',
        onPress: () => writeOffCase(container, repair),
        testId: `${testId}-write-off`,
      },
  ];
}
