/*
 * Turns changes of the unread count into toasts. Each count goes to `NewNotifications`, and what
 * it returns is shown unless the preferences switch its category off. The service starts over with
 * a new `NewNotifications` when the listening member or the API changes.
 */
import { toasterProvider, trayProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';
import { listeningMemberProvider } from '#features/notifications/data/listening-member.ts';
import { NewNotifications } from '#features/notifications/data/new-notifications.ts';
import type { Notification } from '#features/notifications/data/notification.ts';
import { notificationsApiProvider } from '#features/notifications/data/notifications-api.ts';
import type { Preferences } from '#features/notifications/data/preferences.ts';
import { unreadNotificationsProvider } from '#features/notifications/data/unread-count.ts';
import { notificationPath } from '#features/notifications/notification-path.ts';
import { notificationsPath } from '#features/notifications/paths.ts';
import { appNavigatorProvider } from '../navigator.ts';

const none: Preferences = new Map();

/** Shows new notifications next to the app, on devices without a push service. */
export const toastsProvider = service('toasts', (ref) => {
  const toaster = ref.read(toasterProvider);
  const member = ref.watch(listeningMemberProvider);
  if (!toaster || !member) return;
  const api = ref.watch(notificationsApiProvider);
  const news = new NewNotifications(api);

  async function tell(count: number | undefined): Promise<void> {
    // Undefined means that no count is loaded yet. A count of 0 is still passed on.
    const fresh = count === undefined ? [] : await news.at(count);
    if (fresh.length === 0) return;
    // If the preferences cannot be loaded, the empty map lets every notification through.
    const preferences = await api.preferences().catch(() => none);
    for (const notification of fresh) {
      // Only an explicit false holds a toast back. A missing category or push entry gives
      // undefined, and the toast is shown.
      if (preferences.get(notification.category)?.push?.enabled !== false) show(notification);
    }
  }

  function show({ id: tag, title, body, link }: Notification): void {
    const onOpen = () => {
      ref.read(trayProvider)?.bringToFront();
      ref.read(appNavigatorProvider).go(notificationPath(link) ?? notificationsPath);
    };
    toaster?.show({ tag, title, body, onOpen });
  }

  ref.listen(unreadNotificationsProvider, ({ data }) => void tell(data));
  // Handles the count that is already there, since the listener is for later changes.
  void tell(ref.read(unreadNotificationsProvider).data);
});
