import { fileOfAnswer } from '#core/api/answer-file.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { unhurried } from '#core/api/api-request.ts';
import { ServerNeeded, unanswered } from '#core/api/server-needed.ts';
import { url } from '#core/api/url.ts';
import { currentSessionProvider, isOffline } from '#core/auth/session.ts';
import { mimeTypes } from '#core/export/export-format.ts';
import { text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import { serverActionProvider } from '#core/sync/server-action.ts';
import { chosenFiltersProvider, filtersOf, reportPeriodProvider } from '../report/filters.ts';
import { type ReportId, reports } from '../reports.ts';
import { writeReportQuery } from './report-query.ts';

export type ReportFormat = 'xlsx' | 'pdf';

const needsConnection = text(
  "L'export a besoin d'une connexion internet. Réessayez une fois en ligne.",
  'Exporting needs an internet connection. Try again once online.',
  'يتطلب التصدير اتصالًا بالإنترنت. أعد المحاولة عند الاتصال.',
);

/**
 * Asks the server for a report as a file, with the current filters. Returns undefined if the file takes longer: the
 * member is then notified when it is ready.
 */
export async function requestReport(
  container: Container,
  id: ReportId,
  format: ReportFormat,
): Promise<File | undefined> {
  if (isOffline(container.read(currentSessionProvider))) throw new ServerNeeded(needsConnection);
  const { filters } = reports[id];
  const chosen = filtersOf(
    filters,
    container.read(chosenFiltersProvider)[id],
    container.read(reportPeriodProvider),
  );
  const query = { format, ...writeReportQuery(filters, chosen) };
  const days = filters.includes('period') ? [chosen.period.from, chosen.period.to] : [];
  const file = { name: `${[id, ...days].join('_')}.${format}`, type: mimeTypes[format] };
  // What is on the screen may not have reached the server yet.
  await container.read(serverActionProvider).catchUp().catch(unanswered(needsConnection));
  // Not repeated by itself: the member is waiting, and can press the button again.
  const request = { path: url`/api/v1/reports/${id}/export`, query, once: true, ...unhurried };
  return container
    .read(apiClientProvider)
    .send(request)
    .then((answer) => (answer.status === 202 ? undefined : fileOfAnswer(answer, file)))
    .catch(unanswered(needsConnection));
}
