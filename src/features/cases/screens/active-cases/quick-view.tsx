import { mdiOpenInNew } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { open } from '#core/l10n/messages.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { DetailHeader } from '#core/ui/detail/detail-header.tsx';
import { SidePane } from '#core/ui/detail/side-pane.tsx';
import { caseDisplayReference } from '../../data/case-summary.ts';
import { type CaseDetail, caseDetailProvider, devicesOfCurrentCycle } from '../../data/detail/case-detail.ts';
import { casePath } from '../../paths.ts';
import { CaseAmounts } from '../case-detail/case-amounts.tsx';
import { CaseBadges } from '../case-detail/case-badges.tsx';
import { ClosedNotice } from '../case-detail/closed-notice.tsx';
import { CustomerCard } from '../case-detail/customer-card.tsx';
import { DevicesOverview } from '../case-detail/devices/devices-overview.tsx';
import { useHeaderFacts } from '../case-detail/header-facts.ts';
import { NoCase } from '../case-detail/no-case.tsx';
import { QuoteSection } from '../case-detail/quotes/quote-section.tsx';
import { LatestEvents } from '../case-detail/timeline/latest-events.tsx';
import { useCaseActions } from '../case-detail/use-case-actions.ts';
import { quickView } from './texts.ts';

interface QuickViewProps {
  caseId: string;
  onClose: () => void;
}

/** A summary of the selected repair beside the list. */
export function QuickView({ caseId, onClose }: QuickViewProps) {
  const t = useText();
  const navigator = useNavigator();
  return (
    <SidePane
      title={t(quickView)}
      onClose={onClose}
      actions={
        <IntentButton
          label={t(open)}
          icon={mdiOpenInNew}
          variant="transparent"
          size="m"
          onPress={() => navigator.push(casePath(caseId))}
          testId="quick-view-open"
        />
      }
      testId="case-quick-view"
      closeTestId="quick-view-close"
    >
      <Content caseId={caseId} />
    </SidePane>
  );
}

function Content({ caseId }: { caseId: string }) {
  const detail = useWatch(caseDetailProvider(caseId)).data;
  return detail ? <Repair detail={detail} /> : <NoCase caseId={caseId} name="case-quick-view" />;
}

function Repair({ detail }: { detail: CaseDetail }) {
  const { summary } = detail;
  return (
    <>
      <DetailHeader
        title={caseDisplayReference(summary)}
        chips={<CaseBadges detail={detail} />}
        facts={useHeaderFacts(detail)}
        headerFooter={<CaseAmounts repair={summary} />}
        {...useCaseActions(detail, { isBrief: true })}
      />
      <CustomerCard detail={detail} />
      <ClosedNotice repair={summary} />
      <DevicesOverview caseId={summary.id} devices={devicesOfCurrentCycle(detail)} />
      <QuoteSection detail={detail} />
      <LatestEvents detail={detail} />
    </>
  );
}
