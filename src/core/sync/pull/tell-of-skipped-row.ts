import { appLoggerProvider } from '#core/log/app-logger.ts';
import { crashReporterProvider } from '#core/log/crash-reporter.ts';
import type { Ref } from '#core/providers/index.ts';
import type { SkippedRow } from './pull-issues.ts';

/** A row that this device cannot store is a fault of the app or the server, so it is logged and reported. */
export function tellOfSkippedRow(ref: Pick<Ref, 'read'>, { table, id, reason, error }: SkippedRow): void {
  ref.read(appLoggerProvider).warning('sync.pull.row_skipped', { table, id, reason });
  ref.read(crashReporterProvider).captureError(new SkippedRowError(`${table} ${id}: ${reason}`, error));
}

class SkippedRowError extends Error {
  override name = 'SkippedRowError';

  constructor(message: string, cause: unknown) {
    super(message);
    if (cause instanceof Error && cause.stack) this.stack = cause.stack;
  }
}
