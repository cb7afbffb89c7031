import { type Sql, sql } from './sql.ts';

/**
 * A sum in SQL, for amounts of which some may not be known on this device. NULL as soon as one is: `sum` would leave it out in
 * silence, and the rest is not the whole.
 *
 *     sql`SELECT ${sumIfKnown(sql`purchase_price`, sql`status = 'in_stock'`)} AS cost FROM ${usedDevices}`
 */
export function sumIfKnown(amount: Sql, where: Sql = sql`1`): Sql {
  return sql`iif(count(*) FILTER (WHERE ${where} AND ${amount} IS NULL) = 0,
               coalesce(sum(${amount}) FILTER (WHERE ${where}), 0), NULL)`;
}
