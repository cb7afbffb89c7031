import { syncSessionProvider } from '#core/auth/session.ts';
import { fileStoreProvider, secureStoreProvider, sqlEngineProvider } from '#core/device/capabilities.ts';
import { Container, override } from '#core/providers/index.ts';
import { memoryFileStore } from '#platform/file-store.ts';
import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import { memorySecureStore } from '#platform/secure-store.ts';
import type { SqlEngine } from '#platform/sql-engine.ts';

/**
 * A device for tests of what remains if the app ends while it saves something. Each call starts the app again on the same
 * data. It can end at any moment: after a given number of database calls, the last of which is carried out but not answered.
 *
 *     const start = deviceToLose();
 *     for (let calls = 1; !(await isSaved(start())); calls++) await save(start(calls)).catch(() => {});
 */
export function deviceToLose() {
  const engine = openSqlCipher({ file: ':memory:', memorySecurity: false });
  const files = memoryFileStore();
  const secrets = memorySecureStore();
  return (lostAfter = Number.POSITIVE_INFINITY) =>
    new Container([
      override(sqlEngineProvider, () => endingAfter(lostAfter, engine)),
      override(fileStoreProvider, () => files),
      override(secureStoreProvider, () => secrets),
      override(syncSessionProvider, () => ({ tenantId: 'shop', userId: 'amel', branchId: undefined })),
    ]);
}

function endingAfter(calls: number, engine: SqlEngine): SqlEngine {
  let left = calls;
  return {
    ...engine,
    async execute(statements, options) {
      if (left <= 0) throw new Error('lost');
      left -= 1;
      const results = await engine.execute(statements, options);
      if (left > 0) return results;
      // Ends the open transaction, as losing the connection would.
      await engine.execute([{ sql: 'ROLLBACK' }]).catch(() => {});
      throw new Error('lost');
    },
  };
}
