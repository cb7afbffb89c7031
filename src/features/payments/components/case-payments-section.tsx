/*
 * Shows the payments of one repair under the buttons that act on its money. The exported component
 * decides whether there is anything to show; the inner one builds the actions and hands
 * `PaymentRows` a provider, which that component watches itself. Viewing and collecting are
 * separate permissions, so a member may see the list without being able to add to it.
 */
import { mdiPlus } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import type { PageAction } from '#core/ui/page/page-action.ts';
import { type CaseBalance, caseBalanceProvider } from '../data/case-balance.ts';
import { casePaymentsProvider } from '../data/list-payments.ts';
import { useRepairMoneyActions } from '../screens/actions/repair-money-actions.ts';
import { collectOnCase } from '../screens/collect/collect-on-case.tsx';
import * as texts from '../texts.ts';
import { MoneyActions } from './money-actions.tsx';
import { PaymentRows } from './payment-rows.tsx';

/** The payments for a repair, for members who may see money. */
export function CasePaymentsSection({ caseId }: { caseId: string }) {
  const maySee = useWatch(currentPermissionsProvider).has('payments.view');
  const repair = useWatch(caseBalanceProvider(caseId)).data;
  // Nothing is drawn until the balance has arrived, so `CasePayments` can count on a `repair` and
  // needs no loading state for it.
  return maySee && repair ? <CasePayments repair={repair} /> : null;
}

function CasePayments({ repair }: { repair: CaseBalance }) {
  const t = useText();
  const container = useContainer();
  const mayCollect = useWatch(currentPermissionsProvider).has('payments.create');
  // Has an `onPress` in every case, so this button never causes the notice that `MoneyActions`
  // shows for actions without one.
  const collect: PageAction = {
    label: t(texts.collect),
    icon: mdiPlus,
    intent: 'positive',
    onPress: () => collectOnCase(container, repair.caseId),
    testId: 'case-payments-add',
  };
  // Called whether or not the member may collect, as a hook must be. With no actions at all,
  // `MoneyActions` draws nothing.
  const others = useRepairMoneyActions(repair, 'case-payments');
  return (
    <Section title={t(texts.payments)} testId="case-payments">
      <Stack gap={2}>
        <MoneyActions actions={mayCollect ? [collect, ...others] : others} />
        <PaymentRows payments={casePaymentsProvider(repair.caseId)} />
      </Stack>
    </Section>
  );
}
