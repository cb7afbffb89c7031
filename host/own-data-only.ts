import { type SqlCall, SqlError } from '#platform/sql-engine.ts';

const statements =
  /^\s*(SELECT|WITH|INSERT|REPLACE|UPDATE|DELETE|CREATE|ALTER|DROP|BEGIN|COMMIT|END|ROLLBACK|SAVEPOINT|RELEASE)\b/i;
const pragmas = /^\s*PRAGMA\s+(foreign_keys|integrity_check|table_info|user_version)\b/i;

/**
 * Allows the page only to work on the rows and tables of its own database. Everything else in SQL is refused: ATTACH and
 * VACUUM INTO write to other files, and most PRAGMA statements change how the database is encrypted or stored.
 */
export function checkOwnDataOnly(calls: readonly Pick<SqlCall, 'sql'>[]): void {
  const refused = calls.find(({ sql }) => !statements.test(sql) && !pragmas.test(sql));
  if (refused) throw new SqlError(`The page may not run this: ${refused.sql.slice(0, 40)}`);
}
