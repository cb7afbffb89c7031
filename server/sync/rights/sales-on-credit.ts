import { uuid } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { sales } from '#core/db/tables/sales.ts';
import { MOST_OPERATIONS } from '#core/sync/push/choose-batch.ts';
import { stillOwed } from '#features/sales/data/index.ts';
import { type Member, may } from '../../accounts/member.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { PushOperation } from '../operation.ts';
import { everybodyBehind } from './refuse-forbidden.ts';

/** The first sale of an action that its customer has not paid whole, though nobody behind it may sell on credit. */
export async function findForbiddenCredit(
  shop: ShopWriter,
  sender: Member,
  action: readonly PushOperation[],
): Promise<PushOperation | undefined> {
  const sold = action.filter(({ entity, op }) => entity === sales.name && op === 'create');
  // What fills more than one batch brings its payments with the next.
  if (sold.length === 0 || action.length >= MOST_OPERATIONS) return undefined;
  const ids = sold.map(({ entity_id: id }) => id);
  const owed = await shop.tx.all(sql`SELECT s.id FROM ${sales} s WHERE s.id IN ${ids} AND ${stillOwed}`, {
    id: uuid(),
  });
  for (const sale of sold.filter(({ entity_id }) => owed.some(({ id }) => id === entity_id))) {
    const writers = await everybodyBehind(shop, sender, sale);
    if (!writers.some((writer) => may(writer, 'sales.on_credit'))) return sale;
  }
  return undefined;
}
