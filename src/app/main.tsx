import { navigatorProvider } from '#core/navigation/navigator.ts';
import { override } from '#core/providers/index.ts';
import { App } from './app.tsx';
import { appNavigatorProvider } from './navigator.ts';
import { sampleSession } from './sample-session.ts';
import { DatabaseGate } from './start/database-gate.tsx';
import { startApp } from './start/start-app.tsx';

void startApp(
  <DatabaseGate>
    <App />
  </DatabaseGate>,
  [override(navigatorProvider, (ref) => ref.read(appNavigatorProvider)), ...sampleSession],
);
