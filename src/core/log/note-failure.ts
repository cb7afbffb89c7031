import { isExpected } from '#core/l10n/error-text.ts';
import type { Container } from '#core/providers/index.ts';
import { DeviceLostError } from '#platform/host/device-lost.ts';
import { PrinterTransportException } from '#platform/printer-socket.ts';
import { appLoggerProvider } from './app-logger.ts';
import { crashReporterProvider } from './crash-reporter.ts';

/**
 * Leaves a trace of a failure that is shown to the user, where it was not expected: an error that has no words of its own
 * is a fault of the app.
 *
 *     catch (error) { noteFailure(container, error); }
 */
export function noteFailure(container: Pick<Container, 'read'>, error: unknown): void {
  // Neither a page that lost the device nor a printer that is off is a fault.
  if (error instanceof DeviceLostError || error instanceof PrinterTransportException) return;
  if (isExpected(error)) return;
  const stack = error instanceof Error ? error.stack : undefined;
  container.read(appLoggerProvider).warning('app.unexpected_failure', { reason: String(error), stack });
  container.read(crashReporterProvider).captureError(error);
}
