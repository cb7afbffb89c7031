/*
 * Builds the page of one repair from its id. The screen waits for the detail and for the rest of
 * the page's data, then `Repair` lays out the header, side cards, tabs and actions. A repair can
 * have several cycles, and the member may look back at an earlier one. In that case the tabs and
 * actions, which belong to the current cycle, make way for a view of the past one.
 */
import { type ReactNode, useState } from 'react';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { isClosedStatus } from '#core/codes/cases.ts';
import { caseSecretItemsProvider } from '#core/files/item-secrets/case-secret-items.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import type { Breadcrumb } from '#core/ui/detail/breadcrumbs.tsx';
import { DetailLayout } from '#core/ui/detail/detail-layout.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import { Stack } from '#core/ui/layout/stack.tsx';
import type { Tab } from '#core/ui/layout/tabs.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { useIsPageRead } from '#core/ui/page/page-read.tsx';
import { casePartLinesProvider } from '#features/parts/data/index.ts';
import { caseBalanceProvider } from '#features/payments/data/index.ts';
import { CasePaymentsSection } from '#features/payments/index.ts';
import { type CaseSummary, caseDeviceLine, caseDisplayReference } from '../../data/case-summary.ts';
import { caseCustomerProvider } from '../../data/detail/case-customer.ts';
import { caseCyclesProvider } from '../../data/detail/case-cycles.ts';
import { type CaseDetail, caseDetailProvider } from '../../data/detail/case-detail.ts';
import { caseItemPhotosProvider } from '../../data/detail/case-photos.ts';
import { caseLivePricesProvider } from '../../data/detail/live-prices.ts';
import { casePendingSecretsProvider } from '../../data/detail/pending-secrets.ts';
import { activeCasesPath, closedCasesPath } from '../../paths.ts';
import { activeRepairs } from '../../texts.ts';
import { CaseAmounts } from './case-amounts.tsx';
import { CaseBadges } from './case-badges.tsx';
import { ClosedNotice } from './closed-notice.tsx';
import { ContactsSection } from './contacts-section.tsx';
import { CustomerCard } from './customer-card.tsx';
import { CycleChoice } from './cycles/cycle-choice.tsx';
import { PastCycle } from './cycles/past-cycle.tsx';
import { DevicesSection } from './devices/devices-section.tsx';
import { devices } from './devices/texts.ts';
import { useHeaderFacts } from './header-facts.ts';
import { NoCase } from './no-case.tsx';
import { NotesSection } from './notes/notes-section.tsx';
import { PriceMissing } from './price-missing.tsx';
import { PricesSection } from './prices-section.tsx';
import { QuoteSection } from './quotes/quote-section.tsx';
import * as texts from './texts.ts';
import { TimelineSection } from './timeline/timeline-section.tsx';
import { useCaseActions } from './use-case-actions.ts';
import { WarrantyCard } from './warranty-card.tsx';

/**
 * Goes through up to three stages: `NoCase` while there is no detail, a skeleton once the detail
 * is there but the page is not fully read, then the repair itself. Showing the content in one go
 * keeps the sections from popping in one after another.
 */
export function CaseDetailScreen({ caseId }: { caseId: string }) {
  const isRead = useIsPageRead();
  const detail = useWatch(caseDetailProvider(caseId)).data;
  if (detail && isRead) return <Repair detail={detail} />;
  return (
    <Page title="">
      {detail ? (
        <Skeleton variant="detail" count={3} padding={0} />
      ) : (
        <NoCase caseId={caseId} name="case-detail" />
      )}
    </Page>
  );
}

// Names the page's providers for one id, on the component itself, so they can be known without
// rendering it. Detail, cycles and balance are among those watched on this page, and all of them
// take the same case id.
CaseDetailScreen.reads = ({ caseId }: { caseId: string }) => [
  caseDetailProvider(caseId),
  caseBalanceProvider(caseId),
  caseCustomerProvider(caseId),
  caseCyclesProvider(caseId),
  casePartLinesProvider(caseId),
  caseLivePricesProvider(caseId),
  caseItemPhotosProvider(caseId),
  caseSecretItemsProvider(caseId),
  casePendingSecretsProvider(caseId),
];

/**
 * Holds the choice of cycle, which is lost when this component unmounts.
 */
function Repair({ detail }: { detail: CaseDetail }) {
  const { summary } = detail;
  // Undefined until somebody picks a cycle, and the current one is shown meanwhile.
  const [chosen, setChosen] = useState<number>();
  // Cycles that have not loaded count as none, so the page starts on the current cycle.
  const cycles = useWatch(caseCyclesProvider(summary.id)).data ?? [];
  // Set only for a known cycle other than the current one. With current cycle 3, choosing 2 finds
  // cycle 2, while choosing 3 finds nothing and returns to the normal page. It is worked out on
  // each render, so it follows a change of the current cycle.
  const past = cycles.find(({ number }) => number === chosen && number !== summary.currentCycle);
  // Called even when a past cycle is open, because a hook may not be skipped. The result is then
  // left out below, where spreading undefined adds no props.
  const actions = useCaseActions(detail);
  // On a phone, the warranty comes after the devices.
  const phone = useFormFactor() === 'phone';
  // Made once and placed once: in the side column, or on a phone under the prices in the first
  // tab. Elsewhere `phone && warranty` is false, which React renders as nothing.
  const warranty = <WarrantyCard detail={detail} />;
  // `useListOf`, `useHeaderFacts` and `useTabs` are hooks called inside the props. They must stay
  // free of conditions, which is why `useTabs` is told about a past cycle instead of being left
  // out.
  return (
    <DetailLayout
      title={caseDisplayReference(summary)}
      lead={joinFacts([summary.customerName, caseDeviceLine(summary)])}
      breadcrumbs={[useListOf(summary)]}
      chips={<CaseBadges detail={detail} />}
      facts={useHeaderFacts(detail)}
      headerFooter={
        <>
          <PriceMissing detail={detail} />
          <CaseAmounts repair={summary} />
          <CycleChoice
            cycles={cycles}
            current={summary.currentCycle}
            value={past?.number ?? summary.currentCycle}
            onChange={setChosen}
          />
        </>
      }
      {...(past ? undefined : actions)}
      side={
        <>
          <CustomerCard detail={detail} />
          {!phone && warranty}
          <ClosedNotice repair={summary} />
        </>
      }
      tabs={useTabs(detail, { isPast: past !== undefined, below: phone && warranty })}
      testId="case-detail"
    >
      {past && <PastCycle detail={detail} cycle={past} cycles={cycles} />}
    </DetailLayout>
  );
}

/**
 * `below` is what follows the prices in the first tab, or false when nothing does.
 */
function useTabs(detail: CaseDetail, { isPast, below }: { isPast: boolean; below: ReactNode }): Tab[] {
  const t = useText();
  const maySeeMoney = useWatch(currentPermissionsProvider).has('payments.view');
  const { summary } = detail;
  // Comes after the hooks, so their order holds when the member switches cycles. With no tabs, the
  // past cycle is the content of the page.
  if (isPast) return [];
  // The id also makes the test id: 'quote' becomes `case-tab-quote`. Renaming one therefore
  // changes the other.
  const tab = (id: string, label: Text, content: ReactNode): Tab => ({
    id,
    label: t(label),
    testId: `case-tab-${id}`,
    content: <Stack>{content}</Stack>,
  });
  // The order here is the order of the tabs. Payments need the permission and a repair that is not
  // a sample, the same rule that `CaseAmounts` applies in the header, so the two appear together.
  return [
    tab(
      'items',
      devices,
      <>
        <DevicesSection detail={detail} />
        <PricesSection detail={detail} />
        {below}
      </>,
    ),
    tab('quote', texts.tabs.quote, <QuoteSection detail={detail} />),
    ...(maySeeMoney && !summary.demo
      ? [tab('payments', texts.tabs.payments, <CasePaymentsSection caseId={summary.id} />)]
      : []),
    tab('contacts', texts.tabs.contacts, <ContactsSection repair={summary} />),
    tab('notes', texts.tabs.notes, <NotesSection caseId={summary.id} />),
    tab('timeline', texts.tabs.timeline, <TimelineSection detail={detail} />),
  ];
}

/** The link back to the list that the repair is in. */
function useListOf({ status }: CaseSummary): Breadcrumb {
  const t = useText();
  const navigator = useNavigator();
  // The status decides, not the way the member came: a repair that closes while its page is open
  // leads back to the closed ones from then on.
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
