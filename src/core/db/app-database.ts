import { sqlEngineProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';
import { type Database, openDatabase } from './database.ts';

/** The one database of the app. Asking for it opens nothing: its first statement does. */
export const appDatabaseProvider = service('appDatabase', (ref): Database => {
  const database = openDatabase(ref.watch(sqlEngineProvider));
  ref.onDispose(() => database.close());
  return database;
});
