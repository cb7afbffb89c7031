import { boolean } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { shopQuery } from '#core/shop/shop-query.ts';

/**
 * Whether the sample may be loaded: only while the shop has never taken a repair in, not even one that was deleted.
 */
export const sampleDataAllowedProvider = shopQuery('sampleDataAllowed', false, async (read, { tenantId }) => {
  const answer = sql`SELECT NOT EXISTS (SELECT 1 FROM ${cases} WHERE tenant_id = ${tenantId}) AS is_allowed`;
  return (await read.first(answer, { isAllowed: boolean() }))!.isAllowed;
});

export const sampleDataLoadedProvider = shopQuery('sampleDataLoaded', false, async (read, { tenantId }) => {
  const sample = sql`SELECT 1 FROM ${cases} WHERE tenant_id = ${tenantId} AND is_demo = 1`;
  const answer = sql`SELECT EXISTS (${sample}) AS is_loaded`;
  return (await read.first(answer, { isLoaded: boolean() }))!.isLoaded;
});
