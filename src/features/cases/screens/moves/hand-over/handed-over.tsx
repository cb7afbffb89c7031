/*
 * Shows the last step of a hand-over: a success message picked by the end status, an optional
 * print button and an optional start of the next intake. For a demo repair neither offer appears,
 * because the print hook gets no id and the create permission is overruled. Nothing here changes
 * the repair, which is only read for its reference, id and customer.
 */
import { mdiCheckCircleOutline, mdiPlus } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import type { CaseStatus } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { close as closeLabel } from '#core/l10n/messages.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { usePrintAction } from '#features/printing/index.ts';
import { type CaseSummary, caseDisplayReference } from '../../../data/case-summary.ts';
import { beginRepair } from '../../intake/begin-repair.ts';
import * as texts from './texts.ts';

interface HandedOverProps {
  repair: CaseSummary;
  /**
   * Only `returned_unrepaired` selects the text about a returned device. Any other status falls
   * through to the text about a delivered repair.
   */
  end: CaseStatus;
}

/** Says that the repair is over. It offers to print the invoice and to take in another device of this customer. */
export function HandedOver({ repair, end }: HandedOverProps) {
  const t = useText();
  const container = useContainer();
  const close = useClose();
  const print = usePrintAction(repair.demo ? undefined : repair.id, { type: 'invoice' });
  // The hook stands before the `&&`, so that it runs on every render. After `!repair.demo &&` it
  // would be skipped for demo repairs.
  const mayCreate = useWatch(currentPermissionsProvider).has('cases.create') && !repair.demo;
  // This modal is closed before the intake begins, so that the new repair does not start on top of
  // it. The intake is not awaited, as nothing here depends on its result.
  function takeInAnother() {
    close();
    void beginRepair(container, repair.customerId);
  }
  return (
    <ModalScaffold
      title={caseDisplayReference(repair)}
      primaryLabel={t(closeLabel)}
      onPrimary={() => close()}
      showCancel={false}
      actions={print && <IntentButton {...print} variant="outline" />}
      testIds={{ primary: 'handover-close' }}
    >
      <StateView
        icon={mdiCheckCircleOutline}
        title={t(end === 'returned_unrepaired' ? texts.returned : texts.delivered)}
        {...(mayCreate && {
          action: {
            label: t(texts.newForCustomer),
            icon: mdiPlus,
            onPress: takeInAnother,
            testId: 'handover-new-for-customer',
          },
        })}
        testId="handover-done"
      />
    </ModalScaffold>
  );
}
