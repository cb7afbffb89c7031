import type { Reader } from '#core/db/database.ts';
import { readRow } from '#core/db/read-rows.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { sessionOfPayment } from '#features/cash-register/data/index.ts';

/** Whether a payment is part of a cash count that is finished. Such a count must not change. */
export async function isCounted(
  read: Reader,
  payment: Parameters<typeof sessionOfPayment>[1],
): Promise<boolean> {
  const sessionId = await sessionOfPayment(read, payment);
  const session = sessionId && (await readRow(read, cashSessions, payment.tenantId, sessionId));
  if (!session) return false;
  // What came in after the count belongs to the next one.
  return session.status === 'closed' && payment.receivedAt <= (session.closedAt ?? payment.receivedAt);
}
