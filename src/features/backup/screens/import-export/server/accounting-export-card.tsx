/*
 * Lets the user ask the server for an accounting export and follow the files it makes. The request
 * form holds a period and a format, checks the period's length and hands both to requestAccounts.
 * After success or failure it refreshes serverExportsProvider, and the list below reads its jobs
 * from that same provider. The two halves share no state of their own and meet only in the
 * container. While a listed job is under way, useExportNews keeps refreshing the list.
 */
import { mdiFileExportOutline } from '@mdi/js';
import { useState } from 'react';
import { isOutOfReach } from '#core/api/api-error.ts';
import { explained } from '#core/api/explained.ts';
import type { ExportJob } from '#core/export/exports-api.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { Translate } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { clockProvider } from '#core/time/clock.ts';
import { daysBetween } from '#core/time/day.ts';
import { periodOf } from '#core/time/period.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { ChipField } from '#core/ui/fields/chip-field.tsx';
import { Form } from '#core/ui/form/form.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { PeriodPicker } from '#core/ui/period/period-picker.tsx';
import { FromServer } from '../../../components/from-server.tsx';
import { type AccountingRequest, requestAccounts } from '../../../data/request-accounts.ts';
import { serverExportsProvider } from '../../../data/server-exports.ts';
import { ExportJobList } from './export-job-list.tsx';
import * as texts from './texts.ts';
import { useExportNews } from './use-export-news.ts';

/** One year, including a leap year. */
const MOST_DAYS = 366;

/** Exports payments and invoices of a period for the accountant. */
export function AccountingExportCard() {
  const t = useText();
  return (
    <Section
      title={t(texts.accountingExport)}
      facts={
        <>
          <Note size="m">{t(texts.accountingExplained)}</Note>
          <Note>{t(texts.accountingMonths)}</Note>
        </>
      }
      testId="accounting-export"
    >
      <Stack gap={4}>
        <Request />
        <MyExports />
      </Stack>
    </Section>
  );
}

function Request() {
  const t = useText();
  // isAsked is never set back to false, so the notice that the export is under way also needs the
  // checks for busy and failure: a second request that fails shows only its own message.
  const { form, isAsked } = useRequestForm();
  const { failure } = form.messages();
  // Decides only the tone: a server out of reach gives a warning, another failure the danger tone.
  // The wording comes from form.messages().
  const isOffline = isOutOfReach(form.failure);
  return (
    <Form form={form}>
      <Stack>
        {failure && !form.busy && (
          <Banner
            tone={isOffline ? 'warning' : 'danger'}
            message={failure}
            testId="accounting-export-message"
          />
        )}
        {isAsked && !form.busy && !failure && (
          <Banner message={t(texts.exportUnderWay)} testId="accounting-export-message" />
        )}
        <PeriodPicker
          value={form.values.period}
          onChange={(period) => period && form.change({ period })}
          presets={['thisMonth', 'last30', 'last90']}
          testId="accounting-export-period"
        />
        {form.error('period') && (
          <Note tone="danger" testId="accounting-export-period-error">
            {form.error('period')}
          </Note>
        )}
        <ChipField
          label={t(texts.format)}
          value={form.values.format}
          onChange={(format) => format && form.change({ format })}
          options={[
            { value: 'xlsx', label: t(texts.twoSheets) },
            { value: 'csv', label: t(texts.twoFiles) },
          ]}
          testId="accounting-export-format"
        />
        <Row>
          <IntentButton
            label={t(texts.prepareExport)}
            icon={mdiFileExportOutline}
            loading={form.busy}
            onPress={form.submit}
            testId="accounting-export-request"
          />
        </Row>
      </Stack>
    </Form>
  );
}

function useRequestForm() {
  const container = useContainer();
  const [isAsked, setAsked] = useState(false);
  // The initializer runs once per mount, so the form keeps the same starting object across renders
  // and the default period does not move while the card is open. The clock provider holds a
  // function, hence the second call.
  const [usual] = useState<AccountingRequest>(() => ({
    period: periodOf('thisMonth', container.read(clockProvider)()),
    format: 'xlsx',
  }));
  const form = useForm(usual, {
    // A result of 365 passes and 366 is refused. From 1 January 2024 to 31 December 2024 the ends
    // are 365 days apart, which makes 366 days when both are counted, as the message puts it.
    check: ({ period: { from, to } }) => ({
      period: daysBetween(from, to) < MOST_DAYS ? undefined : texts.periodTooLong,
    }),
    save: (request) =>
      explained(requestAccounts(container, request), {
        offline: texts.serverNeeded,
        forbidden: texts.reportsRightNeeded,
        invalid: texts.periodRefused,
        other: texts.exportNotStarted,
        // If only the answer got lost, the new file is in the list.
      }).finally(() => container.refresh(serverExportsProvider)),
    failed: texts.exportNotStarted,
    // Only switches the notice on; the new job itself arrives through the refreshed list.
    done: () => setAsked(true),
  });
  return { form, isAsked };
}

function MyExports() {
  const t = useText();
  // Sits outside FromServer, so the polling depends on the jobs in the provider and not on what
  // FromServer is showing.
  useExportNews(serverExportsProvider);
  return (
    <Section title={t(texts.myExports)}>
      <FromServer
        of={serverExportsProvider}
        offline={texts.serverNeeded}
        failed={texts.listNotLoaded}
        testIds={{ failed: 'server-export-load-failed', retry: 'server-export-retry' }}
      >
        {(jobs) =>
          jobs.length === 0 ? (
            <Note size="m">{t(texts.noExport)}</Note>
          ) : (
            <ExportJobList jobs={jobs} title={(job) => titleOf(t, job)} fileName={fileNameOf} />
          )
        }
      </FromServer>
    </Section>
  );
}

function titleOf(t: Translate, { type, resource, format }: ExportJob): string {
  // Only accounting jobs have a translated name here; another job shows its resource, or its type
  // when it has none. An xlsx job gets XLSX as second fact.
  const what = type === 'accounting' ? t(texts.accountingExport) : (resource ?? type);
  return joinFacts([what, format?.toUpperCase()]);
}

/**
 * The default covers a job without a format. A csv export is two files packed together, so its
 * name must end in zip: type accounting, id 7 and format csv give a name ending in
 * accounting-7.zip.
 */
function fileNameOf({ id, type, format = 'xlsx' }: ExportJob): string {
  return `tolvan-ix-${type}-${id}.${format === 'csv' ? 'zip' : format}`;
}
