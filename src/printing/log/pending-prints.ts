import type { JsonObject } from '#core/data/json.ts';
import type { Row } from '#core/db/table.ts';
import type { pendingPrints } from '#core/db/tables/pending-prints.ts';
import { DAY } from '#core/time/durations.ts';

/** A printed document of a repair that the server has not been told about yet. */
export type PendingPrint = Row<typeof pendingPrints>;

/** Printed on paper, or downloaded as a file. */
export type PrintChannel = 'device_print' | 'pdf_download';

/** The report that is sent to the server. */
export function reportOf(print: PendingPrint): JsonObject {
  return {
    copies: 1,
    channel: print.channel,
    size: print.size ?? undefined,
    locale: print.locale ?? undefined,
    printer: print.printer?.slice(0, 120),
    secret_printed: print.secretPrinted || undefined,
    offline: print.attempts > 0,
    printed_at: print.printedAt,
  };
}

export type ReportOutcome =
  | 'sent'
  /** The server will never accept this report. */
  | 'refused'
  /** The server does not know the repair yet. */
  | 'notYet'
  | 'offline';

const WAITS_FOR_CASE_MS = 7 * DAY;

/**
 * Reports prints to the server, one after another, until it cannot be reached. Returns those that still have to be
 * reported.
 */
export async function reportPrints(
  prints: readonly PendingPrint[],
  {
    tenantId,
    now,
    tell,
  }: { tenantId: string; now: number; tell: (print: PendingPrint) => Promise<ReportOutcome> },
): Promise<PendingPrint[]> {
  const left: PendingPrint[] = [];
  let isOffline = false;
  for (const print of prints) {
    if (isOffline || print.tenantId !== tenantId) {
      left.push(print);
      continue;
    }
    const outcome = await tell(print);
    isOffline = outcome === 'offline';
    const mayStillArrive = outcome === 'notYet' && now - Date.parse(print.printedAt) < WAITS_FOR_CASE_MS;
    if (isOffline || mayStillArrive) left.push({ ...print, attempts: print.attempts + 1 });
  }
  return left;
}
