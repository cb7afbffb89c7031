import { mdiLockOutline, mdiWrenchOutline } from '@mdi/js';
import { caseStatuses, isClosedStatus } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import type { Breadcrumb } from '#core/ui/detail/breadcrumbs.tsx';
import { DetailLayout } from '#core/ui/detail/detail-layout.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { UnlessArriving } from '#core/ui/feedback/unless-arriving.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { CasePaymentsSection } from '#features/payments/index.ts';
import { type CaseSummary, caseDisplayReference } from '../../data/case-summary.ts';
import { type CaseDetail, caseDetailProvider } from '../../data/detail/case-detail.ts';
import { activeCasesPath, closedCasesPath } from '../../paths.ts';
import { activeRepairs } from '../../texts.ts';
import { useCaseActions } from './case-actions.ts';
import { CaseAmounts } from './case-amounts.tsx';
import { CaseBadges } from './case-badges.tsx';
import { CustomerCard } from './customer-card.tsx';
import { DevicesSection } from './devices/devices-section.tsx';
import { PricesSection } from './prices-section.tsx';
import * as texts from './texts.ts';
import { WarrantyCard } from './warranty-card.tsx';

/** One repair, where it is worked on. */
export function CaseDetailScreen({ caseId }: { caseId: string }) {
  const repair = useWatch(caseDetailProvider(caseId));
  if (repair.data) return <Repair detail={repair.data} />;
  return (
    <Page title="">
      {repair.status === 'loading' && (
        <Skeleton variant="detail" count={3} padding={0} testId="case-detail-loading" />
      )}
      {repair.status === 'error' && <LoadFailed caseId={caseId} />}
      {repair.status === 'data' && (
        <UnlessArriving>
          <NotFound />
        </UnlessArriving>
      )}
    </Page>
  );
}

function Repair({ detail }: { detail: CaseDetail }) {
  const { summary } = detail;
  return (
    <DetailLayout
      title={caseDisplayReference(summary)}
      breadcrumbs={[useListOf(summary)]}
      chips={<CaseBadges detail={detail} />}
      facts={useHeaderFacts(detail)}
      headerFooter={<CaseAmounts repair={summary} />}
      {...useCaseActions(detail)}
      side={
        <>
          <CustomerCard detail={detail} />
          <WarrantyCard detail={detail} />
          {isClosedStatus(summary.status) && <ClosedNotice repair={summary} />}
        </>
      }
      testId="case-detail"
    >
      <DevicesSection detail={detail} />
      <PricesSection detail={detail} />
      {!summary.demo && <CasePaymentsSection caseId={summary.id} />}
    </DetailLayout>
  );
}

/** Where the repair is listed. */
function useListOf({ status }: CaseSummary): Breadcrumb {
  const t = useText();
  const navigator = useNavigator();
  return isClosedStatus(status)
    ? {
        label: t(texts.history),
        onPress: () => navigator.go(closedCasesPath),
        testId: 'case-breadcrumb-history',
      }
    : {
        label: t(activeRepairs),
        onPress: () => navigator.go(activeCasesPath),
        testId: 'case-breadcrumb-cases',
      };
}

function useHeaderFacts({ summary, branchName }: CaseDetail): (string | false)[] {
  const t = useText();
  const format = useFormats();
  const { receivedAt, promisedAt, technicianName } = summary;
  return [
    t(texts.received, { date: format.date(receivedAt) }),
    promisedAt !== null && t(texts.promised, { date: format.date(promisedAt) }),
    technicianName ? t(texts.technician, { name: technicianName }) : t(texts.noTechnician),
    branchName !== null && t(texts.branch, { name: branchName }),
  ];
}

function ClosedNotice({ repair: { closedAt, status } }: { repair: CaseSummary }) {
  const t = useText();
  const format = useFormats();
  const message =
    closedAt === null
      ? t(texts.closed)
      : t(texts.closedOn, { date: format.date(closedAt), status: t(caseStatuses.labels[status]) });
  return <Banner tone="neutral" icon={mdiLockOutline} message={message} testId="case-read-only" />;
}

function LoadFailed({ caseId }: { caseId: string }) {
  const t = useText();
  const container = useContainer();
  return (
    <LoadErrorView
      detail={t(texts.loadFailed)}
      onRetry={() => container.refresh(caseDetailProvider(caseId))}
      retryTestId="case-detail-load-retry"
      testId="case-detail-load-error"
    />
  );
}

function NotFound() {
  const t = useText();
  return (
    <StateView
      icon={mdiWrenchOutline}
      title={t(texts.notFound)}
      message={t(texts.notFoundDetail)}
      testId="case-detail-not-found"
    />
  );
}
