import type { ReactNode } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { crashReporterProvider } from '#core/log/crash-reporter.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { Container, type Override, override, type Provider } from '#core/providers/index.ts';
import { ContainerScope } from '#core/providers/react.tsx';
import { DocumentLook } from '#core/ui/theme/document-look.tsx';
import { connectToHost } from '#platform/host/connect-to-host.ts';
import type { DeviceLostError } from '#platform/host/device-lost.ts';
import { memoryPreferencesStore } from '#platform/preferences-store.ts';
import { ErrorBoundary } from '../error-boundary.tsx';
import { DeviceGate } from './device-gate.tsx';
import { deviceOverrides } from './device-overrides.ts';
import { hostGoneProvider } from './host-gone.ts';
import { reportErrors } from './report-errors.ts';
import { StartProblemView } from './start-problem-view.tsx';

interface Options {
  readonly overrides?: readonly Override[];
  /** Services that run for as long as the app is open. */
  readonly services?: Provider<unknown>;
  /** What the first picture waits for, unless that takes a moment. */
  readonly loaded?: (container: Container) => Promise<unknown>;
}

const LONGEST_MS = 300;

/** Connects the page to its device, and shows the app or the reason why it cannot start. */
export async function startApp(
  app: ReactNode,
  { overrides = [], services, loaded }: Options = {},
): Promise<void> {
  dropSecret();
  try {
    const crashReporter = reportErrors();
    let endWith = (_error: DeviceLostError) => {};
    const end = new Promise<DeviceLostError>((resolve) => {
      endWith = resolve;
    });
    const device = await connectToHost({
      onLost: (error, reconnect) =>
        error.reason === 'gone' ? container.set(hostGoneProvider, { reconnect }) : endWith(error),
    });
    const container = new Container(
      [override(crashReporterProvider, () => crashReporter), ...deviceOverrides(device), ...overrides],
      (error) => noteFailure(container, error),
    );
    // Started now, so that they can ask the device for data while the first screen is rendered.
    if (services) container.read(services);
    const late = new Promise((resolve) => setTimeout(resolve, LONGEST_MS));
    // Whatever has failed, the page itself says it.
    await Promise.race([loaded?.(container).catch(() => {}), late]);
    show(container, <DeviceGate>{app}</DeviceGate>);
    showProblem(await end);
    // Otherwise this window would go on renewing the session and locking the app, which another window uses now.
    void container.dispose();
  } catch (error) {
    reportError(error);
    showProblem(error);
  }
}

function showProblem(error: unknown): void {
  show(new Container([lookOfThePage()]), <StartProblemView error={error} />);
}

let root: Root | undefined;

function show(container: Container, content: ReactNode): void {
  root?.unmount();
  // Errors that an error boundary has caught are reported as well.
  root = createRoot(document.getElementById('root')!, { onCaughtError: (error) => reportError(error) });
  root.render(
    <ContainerScope container={container}>
      <DocumentLook>
        <ErrorBoundary instead={(error) => <StartProblemView error={error} />}>{content}</ErrorBoundary>
      </DocumentLook>
    </ContainerScope>,
  );
}

/** Removes the secret that gives this browser access from the address bar, where others could read it. */
function dropSecret(): void {
  if (location.search.startsWith('?open=')) history.replaceState(history.state, '', location.pathname);
}

/** Takes the language and theme from the page, because the preferences cannot be read. */
function lookOfThePage(): Override {
  const { lang, dataset } = document.documentElement;
  const preferences = memoryPreferencesStore({
    'app.locale': lang,
    'app.theme_mode': dataset.theme ?? 'system',
  });
  return override(preferencesStoreProvider, () => preferences);
}
