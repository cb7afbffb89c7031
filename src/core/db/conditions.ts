import { Sql, sql } from './sql.ts';

/** The rows of a shop that were not deleted: ``sql`SELECT * FROM ${cases} WHERE ${liveRowsOf(tenantId)}` ``. */
export function liveRowsOf(tenantId: string, alias?: string): Sql {
  return sql`${column('tenant_id', alias)} = ${tenantId} AND ${notDeleted(alias)}`;
}

/** For a joined table by its alias: ``sql`… JOIN ${sales} s ON … AND ${notDeleted('s')}` ``. */
export function notDeleted(alias?: string): Sql {
  return sql`${column('deleted_at', alias)} IS NULL`;
}

/**
 * For who works in some branches only, nothing where that is all of them: ``every(liveRowsOf(tenantId, 'p'),
 * inBranchesOf(viewer, 'p'))``.
 */
export function inBranchesOf(
  { branchIds }: { readonly branchIds?: readonly string[] | undefined },
  alias: string,
): Sql | undefined {
  const branch = column('branch_id', alias);
  return branchIds?.length ? sql`(${branch} IS NULL OR ${branch} IN ${branchIds})` : undefined;
}

/** Whether a moment is in a period: ``within(periodBounds(period), sql`p.received_at`)``. */
export function within({ start, end }: { readonly start: number; readonly end: number }, moment: Sql): Sql {
  return sql`${moment} >= ${start} AND ${moment} < ${end}`;
}

function column(name: string, alias?: string): Sql {
  return new Sql(alias ? `${alias}.${name}` : name);
}
