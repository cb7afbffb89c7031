import type { ReactNode } from 'react';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { integer } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { live } from '#core/providers/index.ts';
import { useWatch } from '#core/providers/react.tsx';
import { StartProblemView } from './start-problem-view.tsx';

export const databaseOpeningProvider = live('databaseOpening', (ref) =>
  ref.watch(appDatabaseProvider).first(sql`SELECT 1 AS open`, { open: integer() }),
);

/** Opens the database while the first screen loads. If that fails, it shows the reason instead of the app. */
export function DatabaseGate({ children }: { children: ReactNode }) {
  const opening = useWatch(databaseOpeningProvider);
  return opening.status === 'error' ? <StartProblemView error={opening.error} /> : children;
}
