/*
 * Confirms a saved repair and offers what usually follows: a message to the customer, the printed
 * papers, the repair itself or another intake. Everything hangs on the repair read by its caseId.
 * Once that arrives, the message is offered unasked if the shop's mode is automatic, and the
 * buttons appear as far as mode, rights and the kind of repair allow.
 */
import { mdiCheckCircle, mdiOpenInNew, mdiPlus, mdiSend, mdiWrenchOutline } from '@mdi/js';
import { useEffect, useEffectEvent } from 'react';
import { deviceCountWithDetail } from '#core/l10n/counts/repairs.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { mayOpenProvider } from '#core/navigation/may-open.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Announced } from '#core/ui/announced.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { messageModes } from '#features/messages/data/index.ts';
import { offerCaseMessage, openCaseMessage } from '#features/messages/index.ts';
import { PrintAfterIntake, usePrintAction } from '#features/printing/index.ts';
import { CaseStatusBadge } from '../../components/case-status-badge.tsx';
import { type CaseSummary, caseDisplayReference } from '../../data/case-summary.ts';
import { maySeeCaseProvider, receivedCaseProvider } from '../../data/intake/received-case.ts';
import { activeCasesPath, casePath, newCasePath } from '../../paths.ts';
import { newRepair, openRepair } from '../../texts.ts';
import { notFound } from '../case-detail/texts.ts';
import { usePaperScanner } from '../scan/use-paper-scanner.ts';
import styles from './intake-success-screen.module.css';
import { repairCreated, sendReceipt } from './texts.ts';

/** Shows the reference of a new repair, offers to print its papers, and leads to the next intake. */
export function IntakeSuccessScreen({ caseId }: { caseId: string }) {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const received = useWatch(receivedCaseProvider(caseId));
  // Undefined both while loading and when there is no such repair. The status tells the two apart
  // further down: data without a repair shows the not-found view.
  const repair = received.data;
  const mode = useWatch(messageModes.case_received);
  const tell = () => openCaseMessage(container, caseId, 'case_received');
  const isReceived = repair !== undefined;
  // An effect event sees the latest mode without being a dependency of the effect. Switching the
  // mode to automatic while the page is open therefore sends no late offer.
  const tellAtOnce = useEffectEvent(() => {
    if (mode === 'automatic') void offerCaseMessage(container, caseId, 'case_received');
  });
  // Watches the boolean and not the repair, which may be replaced by a newer copy while the page
  // is open. With the repair as the dependency, each new copy would offer the message again.
  useEffect(() => {
    if (isReceived) tellAtOnce();
  }, [isReceived]);
  const mayOpen = useWatch(mayOpenProvider);
  // Needs both the right to see this case and the right to open its path. Until the first is known
  // the value is undefined, and the button stays away.
  const maySee = useWatch(maySeeCaseProvider(caseId)).data && mayOpen(casePath(caseId));
  // Hooks have to run on every render, so the condition lies in the argument: no id is passed
  // before the repair is there, or for a demo repair.
  const print = usePrintAction(repair && !repair.demo ? caseId : undefined);
  usePaperScanner();
  // Shared by the button for the next intake and by the not-found view.
  const startNext = () => navigator.replace(newCasePath);
  return (
    <Page title={t(newRepair)} onBack={() => navigator.leaveFor(activeCasesPath)} bare>
      {repair ? (
        <div className={styles.content}>
          <Created repair={repair} />
          <PrintAfterIntake />
          <div className={styles.next}>
            {mode !== 'off' && !repair.demo && (
              <IntentButton
                label={t(sendReceipt)}
                icon={mdiSend}
                intent="communicate"
                variant="outline"
                size="xl"
                onPress={tell}
                testId="intake-success-send"
              />
            )}
            {print && <IntentButton {...print} variant="outline" size="xl" />}
            {maySee && (
              <IntentButton
                label={t(openRepair)}
                icon={mdiOpenInNew}
                variant="outline"
                size="xl"
                onPress={() => navigator.leaveFor(casePath(caseId))}
                testId="intake-success-open"
              />
            )}
            <IntentButton
              label={t(newRepair)}
              icon={mdiPlus}
              size="xl"
              onPress={startNext}
              testId="intake-success-new"
            />
          </div>
        </div>
      ) : received.status === 'data' ? (
        <StateView
          icon={mdiWrenchOutline}
          title={t(notFound)}
          action={{ label: t(newRepair), icon: mdiPlus, onPress: startNext }}
        />
      ) : (
        <Skeleton variant="detail" count={1} padding={0} testId="intake-success-loading" />
      )}
    </Page>
  );
}

// Both providers take the same caseId here as in the component, so these are the very reads that
// it watches.
IntakeSuccessScreen.reads = ({ caseId }: { caseId: string }) => [
  receivedCaseProvider(caseId),
  maySeeCaseProvider(caseId),
];

function Created({ repair }: { repair: CaseSummary }) {
  const t = useText();
  const { itemCount: count, customerName } = repair;
  // The text is fetched with its placeholder still in it and cut there, so that the reference can
  // have an element of its own. A text like "Repair {reference} created" gives "Repair " and "
  // created". Each translation needs the placeholder exactly once: a third part would be dropped.
  // The announcement above the title uses the filled text in one piece.
  const [before, after] = t(repairCreated).split('{reference}');
  return (
    <>
      <Announced>{t(repairCreated, { reference: caseDisplayReference(repair) })}</Announced>
      <span className={styles.check}>
        <Icon path={mdiCheckCircle} size={72} />
      </span>
      <h2 className={styles.title} data-testid="intake-success-title">
        {before}
        <bdi className={styles.reference}>{caseDisplayReference(repair)}</bdi>
        {after}
      </h2>
      <CaseStatusBadge status={repair.status} size="m" />
      <p>{t(deviceCountWithDetail, { count, detail: isolate(customerName) })}</p>
    </>
  );
}
