import type { ContactChannel } from '#core/codes/contacts.ts';
import { readObject } from '#core/data/json.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import type { Row } from '#core/db/table.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import type { Day } from '#core/time/day.ts';
import { tooLong, wrongReason } from '#core/ui/form/checks.ts';
import { isPast } from '../draft/check-quote.ts';
import { isPartlyConverted, noAnswer } from '../quote-actions.ts';
import { QuoteInvalid, QuoteRefused } from './quote-refused.ts';
import { findQuote, quoteToChange } from './quote-to-change.ts';

/**
 * Marks a draft as sent, after it was printed or sent to the customer. Returns false if the quote was no draft any
 * more.
 */
export async function sendQuote(
  tx: SyncTransaction,
  quoteId: string,
  channel?: ContactChannel,
): Promise<boolean> {
  if ((await findQuote(tx, quoteId)).status !== 'draft') return false;
  const { total } = await quoteToChange(tx, 'send', quoteId);
  const meta = { action: 'sent', total, ...(channel && { channel }) };
  await tx.update(quotes, quoteId, { status: 'sent' }, { meta });
  return true;
}

type SeenQuote = Partial<Pick<Row<typeof quotes>, 'total' | 'status'>>;

interface Answer {
  readonly quoteId: string;
  readonly isAccepted: boolean;
  /** The total that the customer was told. If it has changed since, their answer does not count. */
  readonly seen?: SeenQuote;
  /** The way in which the customer answered. */
  readonly channel: ContactChannel;
  /** Why the customer refused. */
  readonly reason?: string;
  readonly today: Day;
}

export async function answerQuote(
  tx: SyncTransaction,
  { quoteId, isAccepted, seen, channel, reason = '', today }: Answer,
): Promise<void> {
  const quote = await quoteToChange(tx, 'answer', quoteId);
  if (quote.validUntil < today) throw new QuoteRefused('expired');
  const problem = tooLong(reason, textLimits.reason);
  if (problem) throw new QuoteInvalid('reason', problem);
  const answer = {
    status: isAccepted ? 'accepted' : 'refused',
    decidedAt: tx.now,
    decidedBy: tx.actor.userId,
    decisionChannel: channel,
    refusalReason: isAccepted ? null : trimToNull(reason),
  } as const;
  await tx.update(quotes, quoteId, answer, { meta: { action: 'decision' }, seen });
}

/** Clears the customer's answer, so that the quote waits for a new one. */
export async function reopenQuote(tx: SyncTransaction, quoteId: string): Promise<void> {
  await quoteToChange(tx, 'reopen', quoteId);
  await tx.update(quotes, quoteId, { status: 'sent' }, { meta: { reopen: {} } });
  // The server clears the answer itself when the change arrives.
  await tx.asServerData().update(quotes, quoteId, noAnswer);
}

interface Extension {
  readonly quoteId: string;
  readonly validUntil: Day;
  readonly today: Day;
}

/** Extends a quote that has expired. */
export async function extendQuote(
  tx: SyncTransaction,
  { quoteId, validUntil, today }: Extension,
): Promise<void> {
  const quote = await quoteToChange(tx, 'extend', quoteId);
  const isExpired = quote.status === 'expired';
  if (!isExpired && quote.validUntil >= today) throw new QuoteRefused('invalidTransition');
  if (validUntil < today) throw new QuoteInvalid('validUntil', isPast);
  const changes = { validUntil, ...(isExpired && { status: 'sent' as const }) };
  await tx.update(quotes, quoteId, changes, { meta: { extend: { valid_until: validUntil } } });
}

interface Cancellation {
  readonly quoteId: string;
  readonly reason: string;
  /** The quote as the member saw it: the customer may have accepted it while the reason was typed. */
  readonly seen?: SeenQuote;
}

/** Cancels a quote. It stays in the list with the reason. */
export async function cancelQuote(
  tx: SyncTransaction,
  { quoteId, reason, seen }: Cancellation,
): Promise<void> {
  const problem = wrongReason(reason);
  if (problem) throw new QuoteInvalid('reason', problem);
  if (isPartlyConverted(await quoteToChange(tx, 'cancel', quoteId))) {
    throw new QuoteRefused('partlyConverted');
  }
  const cancelled = {
    status: 'cancelled',
    cancelledAt: tx.now,
    cancelledBy: tx.actor.userId,
    cancelReason: reason.trim(),
  } as const;
  await tx.update(quotes, quoteId, cancelled, { meta: { action: 'cancel' }, seen });
}

/** Deletes a draft that was never printed. The server also deletes its devices and lines. */
export async function deleteQuote(tx: SyncTransaction, quoteId: string): Promise<void> {
  const { printCounts } = await quoteToChange(tx, 'delete', quoteId);
  if (Number(readObject(printCounts).quote) > 0) throw new QuoteRefused('invalidTransition');
  await tx.delete(quotes, quoteId);
}
