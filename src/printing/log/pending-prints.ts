import type { JsonObject } from '#core/data/json.ts';
import { asObject, InvalidAnswerError, optional, required } from '#core/data/json-fields.ts';
import { DAY } from '#core/time/durations.ts';

/** A printed document of a repair that the server has not been told about yet. */
export interface PendingPrint {
  /** Lets the server recognise a repeated report. */
  readonly id: string;
  readonly tenantId: string;
  readonly caseId: string;
  /** The name under which the repair counts this document. */
  readonly printKey: string;
  /** `2026-03-31T09:05:00.000Z` */
  readonly printedAt: string;
  readonly channel: PrintChannel;
  readonly copies: number;
  readonly size: string | undefined;
  readonly locale: string | undefined;
  readonly printer: string | undefined;
  /** Whether the device's unlock code was on it. */
  readonly secretPrinted: boolean;
  /** How often it was reported without success. */
  readonly attempts: number;
}

/** Printed on paper, or downloaded as a file. */
export type PrintChannel = 'device_print' | 'pdf_download';

export function readPendingPrint(stored: unknown): PendingPrint {
  const json = asObject(stored);
  const printedAt = required(json, 'printed_at', 'text');
  if (Number.isNaN(Date.parse(printedAt))) throw new InvalidAnswerError('printed_at: no time');
  return {
    id: required(json, 'id', 'text'),
    tenantId: required(json, 'tenant_id', 'text'),
    caseId: required(json, 'case_id', 'text'),
    printKey: required(json, 'slug', 'text'),
    printedAt,
    channel: optional(json, 'channel', 'text') === 'pdf_download' ? 'pdf_download' : 'device_print',
    copies: Math.trunc(optional(json, 'copies', 'number') ?? 1),
    size: optional(json, 'size', 'text'),
    locale: optional(json, 'locale', 'text'),
    printer: optional(json, 'printer', 'text'),
    secretPrinted: optional(json, 'secret_printed', 'flag') ?? false,
    attempts: Math.trunc(optional(json, 'attempts', 'number') ?? 0),
  };
}

export function pendingPrintJson(print: PendingPrint): JsonObject {
  return {
    id: print.id,
    tenant_id: print.tenantId,
    case_id: print.caseId,
    slug: print.printKey,
    printed_at: print.printedAt,
    channel: print.channel,
    copies: print.copies,
    size: print.size ?? null,
    locale: print.locale ?? null,
    printer: print.printer ?? null,
    secret_printed: print.secretPrinted,
    attempts: print.attempts,
  };
}

/** The report that is sent to the server. */
export function reportOf(print: PendingPrint): JsonObject {
  return {
    copies: print.copies,
    channel: print.channel,
    size: print.size,
    locale: print.locale,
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
