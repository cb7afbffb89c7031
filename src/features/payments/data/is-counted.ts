import type { Reader } from '#core/db/database.ts';
import { readRow } from '#core/db/read-rows.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { sessionOfPayment } from '#features/cash-register/data/index.ts';

/** Whether the register whose report counts a payment was closed: that count stays as it is. */
export async function isCounted(
  read: Reader,
  payment: Parameters<typeof sessionOfPayment>[1],
): Promise<boolean> {
  const sessionId = await sessionOfPayment(read, payment);
  const session = sessionId && (await readRow(read, cashSessions, payment.tenantId, sessionId));
  return session ? session.status === 'closed' : false;
}
