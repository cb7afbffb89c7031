import { string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { isQuoteActionAllowed, type QuoteAction } from '../quote-actions.ts';
import { quotesEnabledSetting } from '../quote-settings.ts';
import { type QuoteDetail, readQuoteDetail } from '../read/quote-detail.ts';
import { QuoteRefused, quoteNotFound } from './quote-refused.ts';

// The status is read as it is stored. A code that only a later version of the app knows would otherwise read as
// another status, and allow the actions of that one.
const shape = { ...quotes.columns, status: string() };

/** Reads a quote in order to change it. Throws `QuoteRefused` if its status does not allow the action. */
export async function quoteToChange(
  tx: SyncTransaction,
  action: QuoteAction,
  quoteId: string,
): Promise<Shaped<typeof shape>> {
  await refuseIfDisabled(tx);
  const quote = await findQuote(tx, quoteId);
  if (isQuoteActionAllowed(action, quote.status)) return quote;
  throw new QuoteRefused(action === 'edit' ? 'readOnly' : 'invalidTransition');
}

export async function findQuote(tx: SyncTransaction, quoteId: string): Promise<Shaped<typeof shape>> {
  const quote = await tx.first(
    sql`SELECT * FROM ${quotes} WHERE id = ${quoteId} AND ${liveRowsOf(tx.actor.tenantId)}`,
    shape,
  );
  if (!quote) throw new RowMissing(quotes, quoteId, quoteNotFound);
  return quote;
}

/** Reads a whole quote, including costs that the signed-in member may not see. */
export async function readWhole({ actor, ...read }: SyncTransaction, quoteId: string): Promise<QuoteDetail> {
  const everybody = {
    tenantId: actor.tenantId,
    userId: actor.userId,
    seesRepairs: 'all',
    seesCosts: true,
    seesSellers: true,
  } as const;
  const quote = await readQuoteDetail(read, everybody, quoteId);
  if (!quote) throw new RowMissing(quotes, quoteId, quoteNotFound);
  return quote;
}

/** The shop may have switched quotes off while one was being written. */
export async function refuseIfDisabled(tx: SyncTransaction): Promise<void> {
  const settings = await readTenantSettings(tx, tx.actor.tenantId);
  if (!quotesEnabledSetting.of(settings)) throw new QuoteRefused('disabled');
}
