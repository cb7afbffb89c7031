// biome-ignore-all lint/suspicious/noConsole: where nothing is reported, the console is all there is
import { newId } from '#core/data/new-id.ts';
import { type CrashReporter, noCrashReporter } from './crash-reporter.ts';
import { redactContext, redactHttpPath, redactText } from './redact.ts';
import { stackFrames } from './stack-frames.ts';

interface CrashReportingOptions {
  /**
   * The address that a crash-reporting service gives a project: `https://<key>@<host>/<project>`. If it is empty, nothing is
   * reported.
   */
  readonly address: string;
  readonly environment: string;
  readonly release: string;
  /**
   * Sent as `dist`. If it is missing or empty, the event has no such entry.
   */
  readonly buildNumber?: string;
  readonly fetch?: typeof fetch;
}

const MAX_BREADCRUMBS = 100;

/** Sends reports to any service that accepts Sentry's format. They contain no personal data. */
export function startCrashReporting(options: CrashReportingOptions): CrashReporter {
  const address = options.address.trim();
  if (!address) return noCrashReporter;
  // `endpointOf` throws for an address that it cannot use. That must not stop the caller, so
  // reporting is turned off instead.
  try {
    return reporterTo(endpointOf(address), options);
  } catch (error) {
    console.warn(`Crash reporting off: ${error}`);
    return noCrashReporter;
  }
}

function reporterTo(endpoint: string, options: CrashReportingOptions): CrashReporter {
  // The wrapper looks up the global `fetch` at each sending, not when the reporter is made.
  const { environment, release, buildNumber, fetch: send = (...args) => fetch(...args) } = options;
  const build = { platform: 'javascript', environment, release, ...(buildNumber && { dist: buildNumber }) };
  // Not emptied after a report, so a later event repeats the steps that led to an earlier one.
  // Events share this array, which does no harm as they are turned into text at once.
  const breadcrumbs: object[] = [];
  let scope = {};
  let lastFailure: string | undefined;

  return {
    captureError(error, escapedFrom) {
      // The comparison covers type, redacted message, frames and mechanism. Only the last failure
      // is remembered: A, A, B, A sends A, B and A.
      const exception = describe(error, escapedFrom);
      const failure = JSON.stringify(exception);
      // A failure that recurs with every render is reported once.
      if (failure === lastFailure) return;
      // Set before sending, so a report that could not be sent is not tried again when the failure
      // recurs.
      lastFailure = failure;
      const id = newId().replaceAll('-', '');
      const event = {
        event_id: id,
        timestamp: seconds(),
        level: 'error',
        ...build,
        ...scope,
        ...(typeof location === 'object' && { request: { url: redactHttpPath(location.href) } }),
        exception: { values: [exception] },
        breadcrumbs: { values: breadcrumbs },
      };
      const envelope = [{ event_id: id, sent_at: new Date().toISOString() }, { type: 'event' }, event];
      // The format puts each part on a line of its own. JSON escapes line breaks inside texts, so
      // they cannot split a part.
      const body = envelope.map((part) => JSON.stringify(part)).join('\n');
      // Without the catch, being offline would itself cause an unhandled rejection.
      send(endpoint, { method: 'POST', body }).catch(() => {});
    },
    setContext({ tenantId, userId }) {
      const shop = tenantId ? { tenant_id: tenantId } : undefined;
      // Replaces the scope instead of adding to it, so that nothing of the previous user stays
      // after `setContext({})`.
      scope = { ...(userId && { user: { id: userId, data: shop } }), tags: shop };
    },
    addBreadcrumb(event, context, level) {
      const data = redactContext(context);
      // `redactContext` treats the address as a text and keeps its query; this drops the query,
      // and overrides the entry when spread last below. If there is no text, `false` spreads to
      // nothing.
      const url = typeof data.url === 'string' && { url: redactHttpPath(data.url) };
      const category = event.split('.')[0];
      breadcrumbs.push({
        timestamp: seconds(),
        category,
        level,
        message: redactText(event),
        data: { ...data, ...url },
      });
      if (breadcrumbs.length > MAX_BREADCRUMBS) breadcrumbs.shift();
    },
  };
}

/**
 * Anything can be thrown: for the text `'odd'` the type is `string`, the value `odd`, and there
 * are no frames. Only errors that nobody caught get a mechanism.
 */
function describe(error: unknown, escapedFrom: string | undefined): object {
  const known = error instanceof Error ? error : undefined;
  return {
    type: known?.name ?? typeof error,
    value: redactText(known?.message ?? String(error)),
    ...(known && { stacktrace: { frames: stackFrames(known) } }),
    ...(escapedFrom && { mechanism: { type: escapedFrom, handled: false } }),
  };
}

function endpointOf(address: string): string {
  const { protocol, username, host, pathname } = new URL(address);
  // The last step of the path is the project, and all before it the folder: `/eu/7` gives `/eu`
  // and `7`, `/7` gives an empty folder and `7`.
  const [, folder, project] = /^(.*)\/(\w+)$/.exec(pathname) ?? [];
  if (!username || !project) throw new TypeError('the address names no key or no project');
  return `${protocol}//${host}${folder}/api/${project}/envelope/?sentry_version=7&sentry_key=${username}`;
}

/**
 * `Date.now()` counts milliseconds; the fraction is kept.
 */
function seconds(): number {
  return Date.now() / 1000;
}
