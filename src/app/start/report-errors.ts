import { appConfig, versionText } from '#core/config/app-config.ts';
import type { CrashReporter } from '#core/log/crash-reporter.ts';
import { startCrashReporting } from '#core/log/start-crash-reporting.ts';
import { DeviceLostError } from '#platform/host/device-lost.ts';

/** Starts reporting unhandled errors, if the build has an address for reports. */
export function reportErrors(): CrashReporter {
  const config = appConfig();
  const reporter = startCrashReporting({
    address: config.crashReports,
    environment: config.flavor.environment,
    release: `tolvan_ix@${versionText(config)}`,
    buildNumber: config.buildNumber,
  });
  const report = (error: unknown, escapedFrom: string) => {
    // The device was taken over by another window, or the host was stopped. The screen explains that, and it is no
    // fault.
    if (!(error instanceof DeviceLostError)) reporter.captureError(error, escapedFrom);
  };
  addEventListener('error', ({ error }) => {
    // Events without an error come from the browser itself or from scripts of other sites.
    if (error) report(error, 'onerror');
  });
  addEventListener('unhandledrejection', ({ reason }) => report(reason, 'onunhandledrejection'));
  return reporter;
}
