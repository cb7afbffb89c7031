import { Sql, sql } from './sql.ts';

/** Rows of a shop that are not deleted: ``sql`SELECT * FROM ${cases} WHERE ${liveRowsOf(tenantId)}` ``. */
export function liveRowsOf(tenantId: string, alias?: string): Sql {
  return sql`${column('tenant_id', alias)} = ${tenantId} AND ${notDeleted(alias)}`;
}

/** For a joined table by its alias: ``sql`… JOIN ${sales} s ON … AND ${notDeleted('s')}` ``. */
export function notDeleted(alias?: string): Sql {
  return sql`${column('deleted_at', alias)} IS NULL`;
}

interface Reach {
  /** The branches that a member works in. An empty list means all. */
  readonly branchIds?: readonly string[] | undefined;
}

/**
 * The rows of a shop that a member may see, for tables whose rows belong to branches. The device also holds rows for other
 * members: ``sql`SELECT * FROM ${expenses} e WHERE ${rowsInReach(viewer, 'e')}` ``
 */
export function rowsInReach(
  { tenantId, ...reach }: Reach & { readonly tenantId: string },
  alias: string,
): Sql {
  const inTheirBranches = inBranchesOf(reach, alias);
  return inTheirBranches
    ? sql`${liveRowsOf(tenantId, alias)} AND ${inTheirBranches}`
    : liveRowsOf(tenantId, alias);
}

/** The part of `rowsInReach` that concerns branches. Undefined for a member who works in all of them. */
export function inBranchesOf({ branchIds }: Reach, alias: string): Sql | undefined {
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
