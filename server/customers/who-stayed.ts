import { customers } from '#core/db/tables/customers.ts';
import type { ShopWriter } from '../store/shop-writer.ts';

/**
 * The id of this customer, or of the one they were merged into. The device that asks may not have heard of the merge.
 */
export async function whoStayed(shop: ShopWriter, customerId: string): Promise<string> {
  const customer = await shop.read(customers, customerId);
  return customer?.mergedIntoId ? whoStayed(shop, customer.mergedIntoId) : customerId;
}
