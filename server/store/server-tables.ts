import type { Table } from '#core/db/table.ts';
import * as accounts from './tables/accounts.ts';
import * as exports from './tables/exports.ts';
import * as imports from './tables/imports.ts';
import * as notifications from './tables/notifications.ts';
import * as shops from './tables/shops.ts';
import * as support from './tables/support.ts';
import * as sync from './tables/sync.ts';

export * from './tables/accounts.ts';
export * from './tables/exports.ts';
export * from './tables/imports.ts';
export * from './tables/notifications.ts';
export * from './tables/shops.ts';
export * from './tables/support.ts';
export * from './tables/sync.ts';

/** Tables that only the server has, besides those that it shares with the devices. */
export const serverTables: readonly Table[] = [
  accounts,
  exports,
  imports,
  notifications,
  shops,
  support,
  sync,
].flatMap((tables) => Object.values<Table>(tables));
