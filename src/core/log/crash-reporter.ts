import { service } from '#core/providers/index.ts';
import type { LogLevel } from './app-logger.ts';
import type { LogContext } from './redact.ts';

/** Tells the makers of the app what went wrong on a device. */
export interface CrashReporter {
  /** For an error that nobody handled, `escapedFrom` says where it came out. */
  captureError(error: unknown, escapedFrom?: string): void;
  /** Whose device the reports are from, by their ids alone. */
  setContext(context: { tenantId?: string | undefined; userId?: string | undefined }): void;
  /** What happened on the way to a later error. */
  addBreadcrumb(event: string, context: LogContext, level: LogLevel): void;
}

export const noCrashReporter: CrashReporter = {
  captureError() {},
  setContext() {},
  addBreadcrumb() {},
};

/** The start of the app puts the real one in its place, where the build has an address to report to. */
export const crashReporterProvider = service('crashReporter', (): CrashReporter => noCrashReporter);
