import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { PushOperation } from '../../sync/operation.ts';
import { madeAtOf } from '../../sync/server-time.ts';

/**
 * Whether the cash register was closed and counted before a device made this change. Its cash cannot change after that.
 */
export async function wasCounted(
  shop: ShopWriter,
  cashSessionId: string | null | undefined,
  operation: PushOperation,
): Promise<boolean> {
  const session = cashSessionId && (await shop.read(cashSessions, cashSessionId));
  return session ? session.closedAt !== null && madeAtOf(operation, shop) > session.closedAt : false;
}
