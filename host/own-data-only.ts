import { type SqlCall, SqlError } from '#platform/sql-engine.ts';

const statements =
  /^\s*(SELECT|WITH|INSERT|REPLACE|UPDATE|DELETE|CREATE|ALTER|DROP|BEGIN|COMMIT|END|ROLLBACK|SAVEPOINT|RELEASE)\b/i;
const pragmas = /^\s*PRAGMA\s+(foreign_keys|integrity_check|table_info|user_version)\b/i;

/**
 * Lets the page work on the rows and tables of its own database. Whatever else SQL can do is refused: ATTACH and VACUUM
 * INTO write to other files, and most of PRAGMA changes how this one is encrypted or kept.
 */
export function checkOwnDataOnly(calls: readonly Pick<SqlCall, 'sql'>[]): void {
  const refused = calls.find(({ sql }) => !statements.test(sql) && !pragmas.test(sql));
  if (refused) throw new SqlError(`The page may not run this: ${refused.sql.slice(0, 40)}`);
}
