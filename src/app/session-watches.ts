import { credentialsWatchProvider } from '#core/auth/credentials-watch.ts';
import { localSessionWatchProvider } from '#core/auth/local-session-watch.ts';
import { shutOutWatchProvider } from '#core/auth/shut-out-watch.ts';
import { service } from '#core/providers/index.ts';
import { shopWatchProvider } from '#core/shop/shop-watch.ts';
import { rightsWatchProvider } from '#core/sync/rights-watch.ts';

/** Follow what the server says of the shop and its members, once the first page is there. */
export const sessionWatchesProvider = service('sessionWatches', (ref) => {
  ref.read(credentialsWatchProvider);
  ref.read(shutOutWatchProvider);
  ref.read(localSessionWatchProvider);
  ref.read(rightsWatchProvider);
  ref.read(shopWatchProvider);
});
