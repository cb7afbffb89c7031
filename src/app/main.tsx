/*
 * Starts the app with its component tree, its running services and the loading of the first page.
 * It also overrides three core providers, so that core code can navigate, check a page or ask
 * before a branch change without importing the app or its features.
 */
import { mayOpenProvider } from '#core/navigation/may-open.ts';
import { navigatorProvider } from '#core/navigation/navigator.ts';
import { type Container, override } from '#core/providers/index.ts';
import { mayLeaveBranchProvider } from '#core/shop/change-branch.ts';
import { App } from './app.tsx';
import { appNavigatorProvider } from './navigator.ts';
import { mayOpenPageProvider } from './routes/redirects.ts';
import { runningServicesProvider } from './running-services.ts';
import { DatabaseGate } from './start/database-gate.tsx';
import { firstPageLoaded } from './start/first-page.ts';
import { startApp } from './start/start-app.tsx';

/** Asks before the branch is changed, because that empties the cart of the counter. */
const mayLeaveCounter = async (container: Container) =>
  (await import('#features/sales/screens/counter/cart/empty-cart.ts')).mayEmptyCart(container);

// `mayOpenProvider` watches its source and so follows its changes. The last override supplies
// `mayLeaveCounter` itself, so the cart module is imported only when that function is called.
void startApp(
  <DatabaseGate>
    <App />
  </DatabaseGate>,
  {
    overrides: [
      override(navigatorProvider, (ref) => ref.read(appNavigatorProvider)),
      override(mayOpenProvider, (ref) => ref.watch(mayOpenPageProvider)),
      override(mayLeaveBranchProvider, () => mayLeaveCounter),
    ],
    services: runningServicesProvider,
    loaded: firstPageLoaded,
  },
);
