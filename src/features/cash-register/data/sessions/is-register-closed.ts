import { service } from '#core/providers/index.ts';
import { isArrivingProvider } from '#core/sync/arriving.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { openCashSessionsProvider } from './cash-sessions.ts';

/**
 * Whether no cash session is open. Undefined while the server may still send one that another device has opened.
 * Without a connection, nobody waits for that.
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
