import { sqlEngineProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';
import { type Database, openDatabase } from './database.ts';

/** The app's database. The file is opened by the first statement, not by asking for the provider. */
export const appDatabaseProvider = service('appDatabase', (ref): Database => {
  const database = openDatabase(ref.watch(sqlEngineProvider));
  ref.onDispose(() => database.close());
  return database;
});
