import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { viewerProvider } from '#core/shop/viewer.ts';
import { fetchedRightsProvider } from '#core/sync/arriving.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { ChipGroup } from '#core/ui/chips/chip-group.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { OnceComplete } from '#core/ui/feedback/unless-arriving.tsx';
import { Columns } from '#core/ui/layout/columns.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { useIsPageRead } from '#core/ui/page/page-read.tsx';
import { SyncStatusPanel } from '#features/sync/index.ts';
import { dashboardRangeProvider, dashboardRanges } from '../../data/dashboard/dashboard-period.ts';
import { openRepairsProvider } from '../../data/dashboard/open-repairs.ts';
import { useListOnReturn } from './list-over-dashboard.tsx';
import { LowStockSection } from './low-stock-section.tsx';
import { OpenRepairs } from './open-repairs.tsx';
import { PeriodSection, periodProviders } from './period-section.tsx';
import { RevenueSection } from './revenue-section.tsx';
import * as texts from './texts.ts';
import { ToDoSection, toDoProviders } from './to-do-section.tsx';
import { UnpaidSection } from './unpaid-section.tsx';
import { WorkloadSection } from './workload-section.tsx';

/**
 * The first screen: what has to be done now, and the figures of the day. Each figure opens the list of what it counts.
 */
export function DashboardScreen() {
  const t = useText();
  return (
    <Page title={t(texts.dashboard)} extra={useCountsRepairs() && <RangePicker />} testId="dashboard">
      {useIsPageRead() ? <Figures /> : <Skeleton variant="cards" count={6} padding={0} />}
    </Page>
  );
}

/** What one sees first: if it came later, it would push away what somebody is about to touch. Nobody waits for what is below. */
DashboardScreen.reads = () => [
  fetchedRightsProvider,
  openRepairsProvider,
  ...toDoProviders,
  ...periodProviders,
];

/**
 * Repairs and money are counted for those repairs that a member sees. Whoever sees none would read 0 everywhere, however much
 * there is to do.
 */
const useCountsRepairs = () => useWatch(viewerProvider)?.seesRepairs !== 'none';

function Figures() {
  const t = useText();
  const countsRepairs = useCountsRepairs();
  const seesParts = useWatch(currentPermissionsProvider).has('parts.view');
  useListOnReturn();
  return (
    <>
      {countsRepairs && (
        <OnceComplete compact>
          <OpenRepairs />
        </OnceComplete>
      )}
      <Columns>
        {countsRepairs && <ToDoSection />}
        {countsRepairs && <PeriodSection />}
        {countsRepairs && <UnpaidSection />}
        {countsRepairs && <RevenueSection />}
        {seesParts && <LowStockSection />}
        {countsRepairs && <WorkloadSection />}
        <Section title={t(texts.sync)}>
          <SyncStatusPanel />
        </Section>
      </Columns>
    </>
  );
}

function RangePicker() {
  const t = useText();
  const container = useContainer();
  const chosen = useWatch(dashboardRangeProvider);
  return (
    <ChipGroup label={t(texts.period)} labelHidden>
      {dashboardRanges.map((range) => (
        <Chip
          key={range}
          label={t(texts.ranges[range])}
          selected={range === chosen}
          onToggle={() => container.set(dashboardRangeProvider, range)}
          testId={`dashboard-range-${range}`}
        />
      ))}
    </ChipGroup>
  );
}
