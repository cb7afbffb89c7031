import { DatabaseGate } from './start/database-gate.tsx';
import { FirstPage } from './start/first-page.tsx';
import { startApp } from './start/start-app.tsx';

void startApp(
  <DatabaseGate>
    <FirstPage />
  </DatabaseGate>,
);
