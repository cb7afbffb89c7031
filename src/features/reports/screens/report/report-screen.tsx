/*
 * Opens any report by its id, after checking that the id exists and that the member may read it.
 * ReportScreen makes that decision, ReadableReport sets up the page with filters, notice and
 * downloads, and ReportBody watches the computed sections. The body then chooses between loading,
 * failure, nothing found and the figures. Nothing here depends on a particular report, as
 * everything special comes from `reports`.
 */
import { mdiChartBar } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { AccessDeniedView } from '#core/ui/feedback/access-denied-view.tsx';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { OnceComplete, UnlessArriving } from '#core/ui/feedback/unless-arriving.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { mayRead } from '../../data/report/report.ts';
import { hasFigures } from '../../data/report/sections.ts';
import { reportSectionsProvider } from '../../data/report-sections.ts';
import { isReportId, type ReportId, reports } from '../../data/reports.ts';
import * as texts from '../../texts.ts';
import { ReportFilterBar } from './filter-bar.tsx';
import { filterControls } from './filter-controls.tsx';
import { LocalDataNotice } from './local-data-notice.tsx';
import { ReportSections } from './report-sections.tsx';
import { useReportFiles } from './use-report-files.ts';

const notComputed = text(
  "Le rapport n'a pas pu être calculé.",
  'The report could not be computed.',
  'تعذّر حساب التقرير.',
);

/** The page for all reports. What is special about one is in its declaration: see `report`. */
export function ReportScreen({ report: id }: { report: string }) {
  const t = useText();
  const permissions = useWatch(currentPermissionsProvider);
  // The id comes in as any string, so it is checked before it is used as a key. An unknown id and
  // a missing permission show the same refusal; only the page title differs.
  if (!isReportId(id) || !mayRead(reports[id], permissions)) {
    return (
      <Page title={t(isReportId(id) ? reports[id].title : texts.reports)}>
        <AccessDeniedView title={t(texts.noAccess)} testId="report-forbidden" />
      </Page>
    );
  }
  return <ReadableReport id={id} />;
}

// Lists the providers that the filter controls of this report take their options from. Filters of
// period, branchId and method give just the provider of the branches: the period is skipped, and
// method names none. An unknown id gives an empty list.
ReportScreen.reads = ({ report: id }: { report: string }) => {
  const filters = isReportId(id) ? reports[id].filters : [];
  return filters.flatMap((key) => (key === 'period' ? [] : (filterControls[key].reads?.() ?? [])));
};

/**
 * Split from ReportScreen so that its hooks run only for a valid id that the member may read.
 */
function ReadableReport({ id }: { id: ReportId }) {
  const t = useText();
  return (
    <Page title={t(reports[id].title)} actions={useReportFiles(id)}>
      <ReportFilterBar id={id} />
      <LocalDataNotice />
      <OnceComplete>
        <ReportBody id={id} />
      </OnceComplete>
    </Page>
  );
}

function ReportBody({ id }: { id: ReportId }) {
  const t = useText();
  const container = useContainer();
  const provider = reportSectionsProvider(id);
  // Data and status are separate: after a failed refresh, sections from before can still be there
  // along with the status `error`.
  const { status, data: sections } = useWatch(provider);
  const failed = { title: t(notComputed), testId: 'report-load-error', retryTestId: 'report-load-retry' };
  // Only the lack of sections leads here. An empty list of sections goes on to the empty state
  // below.
  if (!sections) {
    return (
      <NoDataView
        of={provider}
        skeleton={{ variant: 'cards', count: 4, testId: 'report-loading' }}
        failed={failed}
      />
    );
  }
  const shown = <ReportSections id={id} sections={sections} />;
  // An error is shown in compact form above the figures, which stay readable. If no section has
  // figures, the verdict is left to UnlessArriving. Then a single section marked staysEmpty is
  // enough to show them all, as it has its own words for being empty; otherwise one view stands
  // for the whole report.
  return (
    <Stack testId="report-body">
      {status === 'error' && (
        <LoadErrorView {...failed} compact onRetry={() => container.refresh(provider)} />
      )}
      {sections.some(hasFigures) ? (
        shown
      ) : (
        <UnlessArriving>
          {sections.some(({ staysEmpty }) => staysEmpty) ? (
            shown
          ) : (
            <StateView icon={mdiChartBar} title={t(texts.nothingFound)} testId="report-empty" />
          )}
        </UnlessArriving>
      )}
    </Stack>
  );
}
