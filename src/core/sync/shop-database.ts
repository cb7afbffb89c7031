import type { Database, Transaction } from '#core/db/database.ts';
import { readState } from './sync-state.ts';

/** The data on this device are another shop's. */
export class OtherShopDataError extends Error {
  override name = 'OtherShopDataError';
}

/**
 * The database, for as long as it holds this shop's data. While an answer is on its way somebody may sign in to another shop,
 * or have the device erased, or the pass may be given up (`isOver`): then nothing of the answer is written.
 */
export function shopDatabase(database: Database, tenantId: string, isOver = () => false): Database {
  const transaction = <T>(work: (tx: Transaction) => Promise<T>): Promise<T> =>
    database.transaction(async (tx) => {
      if (isOver() || (await readState(tx, 'tenant_id')) !== tenantId) throw new OtherShopDataError();
      return work(tx);
    });
  return {
    ...database,
    transaction,
    run: (statement) => transaction((tx) => tx.run(statement)),
    batch: (statements) => transaction((tx) => tx.batch(statements)),
  };
}
