/*
 * Picks up jobs whose stored status shows unfinished work and starts them all in the background,
 * without waiting for any to end.
 */
import { sql } from '#core/db/sql.ts';
import type { ServerContext } from '../context.ts';
import { imports } from '../store/server-tables.ts';
import { checkImport } from './check-import.ts';
import { undoImport } from './journal/undo-import.ts';
import { runImport } from './run-import.ts';

/** Continues the imports that were interrupted when the server stopped. */
export async function resumeImports(context: ServerContext): Promise<void> {
  const interrupted = await context.database.all(
    sql`SELECT * FROM ${imports} WHERE status IN ('validating', 'running')
          OR (status IN ('completed', 'failed') AND undone_at IS NOT NULL)`,
    imports,
  );
  for (const job of interrupted) {
    // A status outside the two keys means an undo: 'completed' or 'failed' is selected only with
    // undone_at set.
    const work = { validating: checkImport, running: runImport }[String(job.status)] ?? undoImport;
    void context.background.add(work(context, job));
  }
}
