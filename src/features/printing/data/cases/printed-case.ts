import { appDatabaseProvider } from '#core/db/app-database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { payments } from '#core/db/tables/payments.ts';
import type { Container } from '#core/providers/index.ts';
import type { CaseDocumentsData } from '#documents/cases/case-documents-data.ts';
import { referenceIn } from '#documents/cases/cycles.ts';
import { loadCaseDocumentsForPrint } from '#documents/cases/load-case-documents.ts';
import { quoteNumber } from '#documents/cases/quote.ts';
import { billedVisits } from '#documents/cases/visits.ts';
import { loadPaperPrints, type PaperPrints } from '#printing/log/paper-prints.ts';

/** What the documents of a repair are made of, and how often those were printed that it has several of. */
export interface PrintedCase extends CaseDocumentsData {
  readonly prints: PaperPrints;
  /** Payments that were deleted, and perhaps typed anew: their receipts count among those of the repair. */
  readonly deletedPayments: number;
}

/** Undefined if the repair does not exist. */
export async function loadPrintedCase(
  container: Container,
  caseId: string,
): Promise<PrintedCase | undefined> {
  const data = await loadCaseDocumentsForPrint(container, caseId);
  if (!data) return undefined;
  const invoices = billedVisits(data).flatMap((visit) => [
    visit.invoiceNumber,
    referenceIn(visit.cycle, data),
  ]);
  const numbers = [quoteNumber(data), ...invoices];
  const papers = [...data.payments.map(({ id }) => id), ...numbers.filter((number) => number != null)];
  const database = container.read(appDatabaseProvider);
  const deleted = sql`case_id = ${caseId} AND type <> 'reversal' AND deleted_at IS NOT NULL`;
  const [prints, deletedPayments] = await Promise.all([
    loadPaperPrints(database, papers),
    countRows(database, sql`${payments} WHERE ${deleted}`),
  ]);
  return { ...data, prints, deletedPayments };
}
