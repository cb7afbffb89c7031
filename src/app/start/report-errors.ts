import { appConfig, versionText } from '#core/config/app-config.ts';
import type { CrashReporter } from '#core/log/crash-reporter.ts';
import { startCrashReporting } from '#core/log/start-crash-reporting.ts';
import { DeviceLostError } from '#platform/host/device-lost.ts';

/** From here on, every error that nobody handles is reported, where the build has an address to report to. */
export function reportErrors(): CrashReporter {
  const config = appConfig();
  const reporter = startCrashReporting({
    address: config.crashReports,
    environment: config.flavor.environment,
    release: `tolvan_ix@${versionText(config)}`,
    buildNumber: config.buildNumber,
  });
  const report = (error: unknown, escapedFrom: string) => {
    // Another window took over, or the host was stopped: the screen says so, and nothing is broken.
    if (!(error instanceof DeviceLostError)) reporter.captureError(error, escapedFrom);
  };
  addEventListener('error', ({ error }) => {
    // What comes without an error is the browser's own notice, or another site's script.
    if (error) report(error, 'onerror');
  });
  addEventListener('unhandledrejection', ({ reason }) => report(reason, 'onunhandledrejection'));
  return reporter;
}
