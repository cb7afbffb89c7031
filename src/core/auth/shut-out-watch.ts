import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { unhurried } from '#core/api/api-request.ts';
import { whoAmI } from '#core/api/who-am-i.ts';
import { connectivityProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';
import { MINUTE } from '#core/time/durations.ts';
import { appUpdateProvider } from '#core/update/app-update.ts';
import { currentSessionProvider, isOffline } from './session.ts';

/**
 * While a member works offline, asks the server whether the shop has revoked this device or changed who may sign in here. While
 * it refuses this version of the app, asks whether it still does. No other call reaches it then. The API client acts on the
 * answer.
 */
export const shutOutWatchProvider = service('shutOutWatch', (ref) => {
  const ask = () => {
    const isTooOld = ref.read(appUpdateProvider).kind === 'required';
    if (!isTooOld && !isOffline(ref.read(currentSessionProvider))) return;
    void ref
      .read(apiClientProvider)
      .call({ ...whoAmI, ...unhurried })
      .catch(() => {});
  };
  ref.listen(currentSessionProvider, ask);
  const stop = ref.read(connectivityProvider).watch(ask);
  const timer = setInterval(ask, MINUTE);
  ref.onDispose(() => {
    stop();
    clearInterval(timer);
  });
  ask();
});
