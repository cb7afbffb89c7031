import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { ApiError } from '#core/api/api-error.ts';
import { done } from '#core/api/own-answer.ts';
import { url } from '#core/api/url.ts';
import { syncSessionProvider } from '#core/auth/session.ts';
import type { DocumentType } from '#core/codes/printing.ts';
import { readObject } from '#core/data/json.ts';
import { newId } from '#core/data/new-id.ts';
import { oneByOne } from '#core/data/one-by-one.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { pendingPrints } from '#core/db/tables/pending-prints.ts';
import { insert, update } from '#core/db/write.ts';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { type Ref, service } from '#core/providers/index.ts';
import { syncEngineStatusProvider } from '#core/sync/sync-status.ts';
import { clockProvider } from '#core/time/clock.ts';
import type { CaseDocumentsData } from '#documents/cases/case-documents-data.ts';
import { unchangedSince } from '#documents/cases/second-copies.ts';
import { documentKinds } from '#documents/document-kinds.ts';
import type { DocumentSize } from '#documents/paper-sizes.ts';
import type { DocumentPrintSettings } from '#documents/print-settings.ts';
import { moveStoredPrints } from './move-stored-prints.ts';
import {
  type PendingPrint,
  type PrintChannel,
  type ReportOutcome,
  reportOf,
  reportPrints,
} from './pending-prints.ts';

interface CasePrint {
  readonly type: DocumentType;
  readonly size: DocumentSize;
  readonly settings: Pick<DocumentPrintSettings, 'language' | 'bilingual'>;
  readonly printer?: string | undefined;
  readonly channel?: PrintChannel;
  readonly secretPrinted?: boolean;
}

/**
 * Counts the printed documents of repairs, so that further copies are marked as duplicates. Reports them to the server
 * when it can be reached.
 *
 *     void container.read(printLoggerProvider).recordCasePrint(repair, { type: 'intake_receipt', size: '80mm', settings });
 */
export const printLoggerProvider = service('printLogger', (ref) => {
  const logger = new PrintLogger(ref);
  void logger.report();
  // After a sync, the server may know repairs that it did not know before, so their prints can be reported.
  let lastSync = ref.read(syncEngineStatusProvider).lastSuccessAt;
  ref.listen(syncEngineStatusProvider, ({ lastSuccessAt }) => {
    if (lastSuccessAt === lastSync) return;
    lastSync = lastSuccessAt;
    void logger.report();
  });
  return logger;
});

const AT_ONCE = 100;

class PrintLogger {
  readonly #ref: Pick<Ref, 'read'>;
  readonly #inTurn = oneByOne();
  /** All prints since the app was started, and older ones that have not been reported yet. */
  readonly #printed = new Map<string, PendingPrint>();

  constructor(ref: Pick<Ref, 'read'>) {
    this.#ref = ref;
    void this.#inTurn(async () => {
      await moveStoredPrints(ref.read(preferencesStoreProvider), this.#database);
      const waiting = await this.#database.all(sql`SELECT * FROM ${pendingPrints}`, pendingPrints);
      for (const print of waiting) this.#printed.set(print.id, print);
    }).catch(() => {});
  }

  get #database() {
    return this.#ref.read(appDatabaseProvider);
  }

  /** How often a document was printed, as far as this device knows. */
  countOf(repair: CaseDocumentsData, type: DocumentType): number {
    const { printKey = '' } = documentKinds[type];
    const counted = Number(readObject(repair.printCounts)[printKey]) || 0;
    const since = unchangedSince(repair, type);
    // The stored count may come from the server, from before it heard of this device's latest prints. So these are
    // compared.
    const ours = [...this.#printed.values()].filter(
      (print) =>
        print.caseId === repair.id && print.printKey === printKey && Date.parse(print.printedAt) >= since,
    );
    return Math.max(counted, ours.length);
  }

  async recordCasePrint(repair: { id: string; tenantId: string }, print: CasePrint): Promise<void> {
    const { printKey } = documentKinds[print.type];
    if (!printKey) return;
    const now = this.#ref.read(clockProvider)();
    const waiting: PendingPrint = {
      id: newId(now),
      tenantId: repair.tenantId,
      caseId: repair.id,
      printKey,
      printedAt: new Date(now).toISOString(),
      channel: print.channel ?? 'device_print',
      size: print.size,
      locale: print.settings.bilingual ? 'fr_ar' : print.settings.language,
      printer: print.printer ?? null,
      secretPrinted: print.secretPrinted ?? false,
      attempts: 0,
    };
    this.#printed.set(waiting.id, waiting);
    // Counted at once, so that the next copy is marked even if the server is slow.
    await this.#count(waiting);
    await this.report();
  }

  /** Reports all prints of the signed-in shop that the server does not know yet. */
  report(): Promise<void> {
    return this.#inTurn(async () => {
      const tenantId = this.#ref.read(syncSessionProvider)?.tenantId;
      let isMore = tenantId !== undefined;
      while (isMore) isMore = await this.#reportSome(tenantId!);
    }).catch(() => {});
  }

  /** After a long time without a connection there are thousands. Returns whether all went well and more are waiting. */
  async #reportSome(tenantId: string): Promise<boolean> {
    const prints = await this.#database.all(
      sql`SELECT * FROM ${pendingPrints}
          ORDER BY tenant_id <> ${tenantId}, attempts, printed_at, id LIMIT ${AT_ONCE}`,
      pendingPrints,
    );
    if (prints.length === 0) return false;
    const api = this.#ref.read(apiClientProvider);
    const now = this.#ref.read(clockProvider)();
    const left = await reportPrints(prints, { tenantId, now, tell: (print) => tell(api, print) });
    const waiting = new Map(left.map((print) => [print.id, print]));
    await this.#database.batch(
      prints.flatMap(({ id, attempts }) => {
        const print = waiting.get(id);
        if (!print) return sql`DELETE FROM ${pendingPrints} WHERE id = ${id}`;
        return print.attempts === attempts
          ? []
          : update(pendingPrints, { attempts: print.attempts }, sql`id = ${id}`);
      }),
    );
    return left.length === 0 && prints.length === AT_ONCE;
  }

  /** Notes what to report, and raises the count on this device until the server sends its own. */
  async #count(print: PendingPrint): Promise<void> {
    const { caseId, tenantId, printKey } = print;
    const one = sql`id = ${caseId} AND tenant_id = ${tenantId}`;
    await this.#database.transaction(async (tx) => {
      await tx.run(insert(pendingPrints, print));
      const row = await tx.first(
        sql`SELECT print_counts FROM ${cases} WHERE ${one}`,
        pick(cases, 'printCounts'),
      );
      const counts = readObject(row?.printCounts);
      const next = { ...counts, [printKey]: (Number(counts[printKey]) || 0) + 1 };
      await tx.run(sql`UPDATE ${cases} SET print_counts = ${JSON.stringify(next)} WHERE ${one}`);
    });
  }
}

async function tell(api: ApiClient, print: PendingPrint): Promise<ReportOutcome> {
  try {
    await api.call({
      method: 'POST',
      path: url`/api/v1/cases/${print.caseId}/documents/${print.printKey}/prints`,
      id: print.id,
      body: reportOf(print),
      once: true,
      read: done,
    });
    return 'sent';
  } catch (error) {
    if (!(error instanceof ApiError)) throw error;
    const { status = 0 } = error;
    if (status === 404) return 'notYet';
    return status === 0 || status === 401 || status === 429 || status >= 500 ? 'offline' : 'refused';
  }
}
