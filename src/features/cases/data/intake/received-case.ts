import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { queryOfCase, shopQueryBy } from '#core/shop/shop-query.ts';
import { readCases } from '../case-summary.ts';

/** A repair that this member took in. They see it after the intake even if they may not see other repairs. */
export const receivedCaseProvider = shopQueryBy(
  'receivedCase',
  undefined,
  async (read, { tenantId, userId }, caseId: string) => {
    const found = sql`SELECT c.id FROM ${cases} c
      WHERE c.id = ${caseId} AND c.received_by = ${userId} AND ${liveRowsOf(tenantId, 'c')}`;
    return (await readCases(read, found))[0];
  },
);

/** Whether they see it afterwards, too. */
export const maySeeCaseProvider = queryOfCase('maySeeCase', false, async () => true);
