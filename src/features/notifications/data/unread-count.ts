/*
 * Asks the server for the unread count again and again and emits each number it gets. The next
 * request is planned only when the last one has ended, so a slow server never has two from the
 * same loop.
 */
import { liveBy, service } from '#core/providers/index.ts';
import { listeningMemberProvider } from './listening-member.ts';
import { notificationsApiProvider } from './notifications-api.ts';

export const notificationsPollEveryProvider = service('notificationsPollEvery', () => 60_000);

/** The number of unread notifications, updated every minute. Without an answer it does not change. */
export const unreadNotificationsProvider = liveBy<string, number>(
  'unreadNotifications',
  listeningMemberProvider,
  0,
  (ref) => {
    const api = ref.watch(notificationsApiProvider);
    const every = ref.watch(notificationsPollEveryProvider);
    return (emit) => {
      let timer: ReturnType<typeof setTimeout> | undefined;
      let isOver = false;
      async function ask(): Promise<void> {
        // A failure becomes undefined instead of an exception, which would skip the `setTimeout`
        // below and end the loop for good.
        const count = await api.unreadCount().catch(() => undefined);
        // Clean-up can come while a request is under way, when there is no waiting timer to clear.
        // Without this check, the late answer would be emitted and the loop would start again.
        if (isOver) return;
        if (count !== undefined) emit(count);
        timer = setTimeout(ask, every);
      }
      void ask();
      return () => {
        isOver = true;
        clearTimeout(timer);
      };
    };
  },
);
