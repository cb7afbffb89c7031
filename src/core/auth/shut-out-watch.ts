import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { connectivityProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';
import { currentSessionProvider, isOffline } from './session.ts';

const EVERY_MS = 60_000;

/**
 * While a member works offline, asks the server whether the shop has revoked this device or changed who may sign in here. No
 * other call of theirs reaches it. The API client acts on the answer.
 */
export const shutOutWatchProvider = service('shutOutWatch', (ref) => {
  const ask = () => {
    if (!isOffline(ref.read(currentSessionProvider))) return;
    void ref
      .read(apiClientProvider)
      .call({ path: '/api/v1/me', once: true })
      .catch(() => {});
  };
  ref.listen(currentSessionProvider, ask);
  const stop = ref.read(connectivityProvider).watch(ask);
  const timer = setInterval(ask, EVERY_MS);
  ref.onDispose(() => {
    stop();
    clearInterval(timer);
  });
  ask();
});
