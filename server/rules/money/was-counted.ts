import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { PushOperation } from '../../sync/operation.ts';
import { madeAtOf } from '../../sync/server-time.ts';

interface Cash {
  readonly cashSessionId: string | null;
  /** When it changed hands. What came in after the count belongs to the next one. */
  readonly at: number;
}

/**
 * Whether the cash register was closed and counted before a device made this change. Its cash cannot change after that.
 */
export async function wasCounted(
  shop: ShopWriter,
  { cashSessionId, at }: Cash,
  operation: PushOperation,
): Promise<boolean> {
  const session = cashSessionId && (await shop.read(cashSessions, cashSessionId));
  if (!session || session.closedAt === null) return false;
  return at <= session.closedAt && madeAtOf(operation, shop) > session.closedAt;
}
