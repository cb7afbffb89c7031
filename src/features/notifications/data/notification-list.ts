import { type Container, family, type Live, liveBy, service, state } from '#core/providers/index.ts';
import { clockProvider } from '#core/time/clock.ts';
import { listeningMemberProvider } from './listening-member.ts';
import type { Notification } from './notification.ts';
import { type NotificationPage, notificationsApiProvider } from './notifications-api.ts';
import { unreadNotificationsProvider } from './unread-count.ts';

const noPage: NotificationPage = { notifications: [], next: undefined };

/** Loaded again when there is news, unless somebody reads further pages: they would lose their place. */
const firstPageProvider = family((unreadOnly: boolean) =>
  liveBy<string, NotificationPage>('firstNotifications', listeningMemberProvider, noPage, (ref) => {
    const api = ref.watch(notificationsApiProvider);
    return (emit, fail) => {
      const load = () => void api.fetchPage(unreadOnly).then(emit, fail);
      // Whoever reads one just as another arrives has as many unread as before.
      const countAll = () => {
        const { data: unread = Infinity } = ref.read(unreadNotificationsProvider);
        const { readAt, dismissed } = ref.read(handledProvider);
        return unread + readAt.size + dismissed.size;
      };
      let known = countAll();
      ref.listen(unreadNotificationsProvider, ({ status }) => {
        if (status !== 'data') return;
        const count = countAll();
        if (count > known && ref.read(laterPagesProvider(unreadOnly)).length === 0) load();
        known = count;
      });
      load();
      return () => {};
    };
  }),
);

/** Further pages, loaded on demand. They are dropped when the first page is loaded again. */
const laterPagesProvider = family((unreadOnly: boolean) =>
  state<readonly NotificationPage[]>(
    'laterNotifications',
    (ref) => {
      ref.watch(firstPageProvider(unreadOnly));
      return [];
    },
    { whileWatched: true },
  ),
);

/** Notifications that the member has read or dismissed since the lists were loaded. Applied to both lists. */
interface Handled {
  readonly readAt: ReadonlyMap<string, number>;
  readonly dismissed: ReadonlySet<string>;
}

const handledProvider = state<Handled>('handledNotifications', (ref) => {
  ref.watch(listeningMemberProvider);
  return { readAt: new Map(), dismissed: new Set() };
});

/**
 * The member's notifications, newest first: all, or only the unread ones.
 *
 *     const list = useWatch(notificationListProvider(unreadOnly));
 */
export const notificationListProvider = family((unreadOnly: boolean) =>
  service(
    'notificationList',
    (ref): Live<NotificationPage> => {
      const first = ref.watch(firstPageProvider(unreadOnly));
      const later = ref.watch(laterPagesProvider(unreadOnly));
      const handled = ref.watch(handledProvider);
      return first.data ? { ...first, data: shown([first.data, ...later], handled, unreadOnly) } : first;
    },
    { whileWatched: true },
  ),
);

function shown(
  pages: readonly NotificationPage[],
  { readAt, dismissed }: Handled,
  unreadOnly: boolean,
): NotificationPage {
  // New notifications can move an entry to the next page, so that it is loaded twice. The map keeps one.
  const all = new Map(pages.flatMap(({ notifications }) => notifications).map((one) => [one.id, one]));
  const current = [...all.values()]
    .filter(({ id }) => !dismissed.has(id))
    .map((one) => ({ ...one, readAt: one.readAt ?? readAt.get(one.id) }));
  return {
    notifications: unreadOnly ? current.filter((one) => one.readAt === undefined) : current,
    next: pages.at(-1)?.next,
  };
}

type Access = Pick<Container, 'read' | 'set' | 'refresh'>;

export async function loadMore(access: Access, unreadOnly: boolean): Promise<void> {
  const { data } = access.read(notificationListProvider(unreadOnly));
  if (data?.next === undefined) return;
  const page = await access.read(notificationsApiProvider).fetchPage(unreadOnly, data.next);
  access.set(laterPagesProvider(unreadOnly), (pages) => [...pages, page]);
}

export async function markRead(access: Access, { id }: Notification): Promise<void> {
  await access.read(notificationsApiProvider).markRead(id);
  const now = access.read(clockProvider)();
  access.set(handledProvider, (handled) => ({ ...handled, readAt: new Map(handled.readAt).set(id, now) }));
  access.refresh(unreadNotificationsProvider);
}

export async function dismiss(access: Access, { id }: Notification): Promise<void> {
  await access.read(notificationsApiProvider).dismiss(id);
  access.set(handledProvider, (handled) => ({ ...handled, dismissed: new Set([...handled.dismissed, id]) }));
  access.refresh(unreadNotificationsProvider);
}

export async function markAllRead(access: Access): Promise<void> {
  await access.read(notificationsApiProvider).markAllRead();
  reloadNotifications(access);
}

export function reloadNotifications(access: Access): void {
  for (const unreadOnly of [false, true]) access.refresh(firstPageProvider(unreadOnly));
  access.refresh(unreadNotificationsProvider);
}
