import { isExpected } from '#core/l10n/error-text.ts';
import type { Container } from '#core/providers/index.ts';
import { DeviceLostError } from '#platform/host/device-lost.ts';
import { PrinterTransportException } from '#platform/printer-socket.ts';
import { appLoggerProvider } from './app-logger.ts';
import { crashReporterProvider } from './crash-reporter.ts';

/**
 * Logs an error that was shown to the user, if it was unexpected. An error without words for the user is a fault of the app.
 *
 *     catch (error) { noteFailure(container, error); }
 */
export function noteFailure(container: Pick<Container, 'read'>, error: unknown): void {
  // Losing the device to another page, or a printer that is off, is no fault.
  if (error instanceof DeviceLostError || error instanceof PrinterTransportException) return;
  if (isExpected(error)) return;
  const stack = error instanceof Error ? error.stack : undefined;
  container.read(appLoggerProvider).warning('app.unexpected_failure', { reason: String(error), stack });
  container.read(crashReporterProvider).captureError(error);
}
