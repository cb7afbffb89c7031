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

// A status that only a later version knows leads nowhere, so it must not pass for another.
const shape = { ...quotes.columns, status: string() };

/** A quote as it is at this moment, for something that is done with it. Refuses where that cannot be any more. */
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

/** A quote with all that it holds, also what the signed-in member may not see. */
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

/** The shop may have turned its quotes off while somebody was at one. */
export async function refuseIfDisabled(tx: SyncTransaction): Promise<void> {
  const settings = await readTenantSettings(tx, tx.actor.tenantId);
  if (!quotesEnabledSetting.of(settings)) throw new QuoteRefused('disabled');
}
