import type { ExportFormat } from '#core/export/export-format.ts';
import { exportsApiProvider } from '#core/export/exports-api.ts';
import type { Container } from '#core/providers/index.ts';
import { serverActionProvider } from '#core/sync/server-action.ts';
import { clockProvider } from '#core/time/clock.ts';
import { type Period, refreshPeriod } from '#core/time/period.ts';

export interface AccountingRequest {
  readonly period: Period;
  readonly format: ExportFormat;
}

/** Asks the server for the accountant's file. "This month" is the present one, however long the page has been open. */
export async function requestAccounts(
  container: Pick<Container, 'read'>,
  { period, format }: AccountingRequest,
): Promise<void> {
  const { from, to } = refreshPeriod(period, container.read(clockProvider)());
  await container.read(serverActionProvider).catchUp();
  await container.read(exportsApiProvider).requestAccountingExport({ from, to, format });
}
