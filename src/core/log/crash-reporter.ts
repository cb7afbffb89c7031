import { service } from '#core/providers/index.ts';
import type { LogLevel } from './app-logger.ts';
import type { LogContext } from './redact.ts';

/** Tells the makers of the app what went wrong on a device. */
export interface CrashReporter {
  /** `escapedFrom` says where an unhandled error was caught. */
  captureError(error: unknown, escapedFrom?: string): void;
  /** Identifies the shop and member, only by their ids. */
  setContext(context: { tenantId?: string | undefined; userId?: string | undefined }): void;
  /** Notes an event that may help to explain a later error. */
  addBreadcrumb(event: string, context: LogContext, level: LogLevel): void;
}

export const noCrashReporter: CrashReporter = {
  captureError() {},
  setContext() {},
  addBreadcrumb() {},
};

/** The app overrides it when it starts, if the build has an address for reports. */
export const crashReporterProvider = service('crashReporter', (): CrashReporter => noCrashReporter);
