// biome-ignore-all lint/suspicious/noConsole: everything else that logs comes here
import { service } from '#core/providers/index.ts';
import { crashReporterProvider } from './crash-reporter.ts';
import { type LogContext, redactContext } from './redact.ts';

export type LogLevel = 'debug' | 'info' | 'warning';

/**
 * Logs an event in the browser's console, and for the next crash report. Personal data is removed from both.
 *
 *     ref.read(appLoggerProvider).warning('sync.row_skipped', { table, id });
 */
interface AppLogger {
  log(level: LogLevel, event: string, context?: LogContext): void;
  info(event: string, context?: LogContext): void;
  warning(event: string, context?: LogContext): void;
}

export const appLoggerProvider = service('appLogger', (ref): AppLogger => {
  const reporter = ref.read(crashReporterProvider);
  const log: AppLogger['log'] = (level, event, context = {}) => {
    const redacted = redactContext(context);
    if (typeof document !== 'undefined') consoleMethods[level](lineOf(event, redacted));
    reporter.addBreadcrumb(event, redacted, level);
  };
  return {
    log,
    info: (event, context) => log('info', event, context),
    warning: (event, context) => log('warning', event, context),
  };
});

const consoleMethods: Record<LogLevel, (line: string) => void> = {
  debug: console.debug,
  info: console.info,
  warning: console.warn,
};

function lineOf(event: string, context: LogContext): string {
  const fields = Object.keys(context).length > 0 ? ` ${JSON.stringify(context)}` : '';
  return `tvx: ${event}${fields}`;
}
