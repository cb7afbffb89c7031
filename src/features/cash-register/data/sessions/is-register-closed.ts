import { service } from '#core/providers/index.ts';
import { isArrivingProvider } from '#core/sync/arriving.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { openCashSessionsProvider } from './cash-sessions.ts';

/**
 * Whether no register is open to count cash. Nothing while it may only have yet to arrive that another device has opened
 * it: nobody waits for that without the server.
 */
export const isRegisterClosedProvider = service(
  'isRegisterClosed',
  (ref): boolean | undefined => {
    const open = ref.watch(openCashSessionsProvider).data;
    if (!open || open.length > 0) return open && false;
    const mayArrive = ref.watch(isOnlineProvider) && ref.watch(isArrivingProvider) !== false;
    return mayArrive ? undefined : true;
  },
  { whileWatched: true },
);
