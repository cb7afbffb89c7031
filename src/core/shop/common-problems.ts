import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { commonProblems } from '#core/db/tables/common-problems.ts';
import { storedText } from '#core/l10n/stored-text.ts';
import type { Text } from '#core/l10n/text.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

/** A fault that the shop sees often. */
export interface CommonProblem {
  readonly id: string;
  readonly label: Text;
  /** The kind of device that has this fault; null if any can have it. */
  readonly deviceCategoryId: string | null;
}

/** The faults in use, the most frequent first. */
export const commonProblemsProvider = shopQuery('commonProblems', [], listCommonProblems);

export async function listCommonProblems(read: Reader, { tenantId }: OfShop): Promise<CommonProblem[]> {
  const rows = await read.all(
    sql`SELECT * FROM ${commonProblems} WHERE ${liveRowsOf(tenantId)} AND is_active
        ORDER BY usage_count DESC, sort_order, label`,
    commonProblems,
  );
  return rows.map(({ id, label, deviceCategoryId, labelI18n }) => ({
    id,
    deviceCategoryId,
    label: storedText(label, labelI18n),
  }));
}
