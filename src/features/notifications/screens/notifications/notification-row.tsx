/*
 * Draws one notification as two buttons side by side: a large one that opens it, and a small one
 * that dismisses it. Both send their change to the server first and then update the state that the
 * lists share, so the row looks read, or disappears, through a new render of the list and not
 * through state of its own.
 */
import { mdiClose } from '@mdi/js';
import { useId } from 'react';
import { staffEvents } from '#core/codes/staff-events.ts';
import { nameOfCode } from '#core/data/codes.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { mayOpenProvider } from '#core/navigation/may-open.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { NamedWith } from '#core/ui/named-with.ts';
import { VisuallyHidden } from '#core/ui/visually-hidden.tsx';
import type { Notification } from '../../data/notification.ts';
import { dismiss, markRead } from '../../data/notification-list.ts';
import { notificationPath } from '../../notification-path.ts';
import * as texts from '../../texts.ts';
import styles from './notification-row.module.css';

/** A notification. Opening it marks it as read, even if it has no page. */
export function NotificationRow({ notification }: { notification: Notification }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const navigator = useNavigator();
  const { id, category, title, body, link, readAt, createdAt } = notification;
  // Every row has the same label on its dismiss button. The id of the title is handed to
  // `NamedWith` around that button, to connect it with this notification.
  const name = useId();
  const isNew = readAt === undefined;
  // The row stays, with its button busy, until the server has accepted the dismissal. If the call
  // fails, the notification is not hidden.
  const dismissing = useAction(() => dismiss(container, notification));

  function open() {
    // Without a connection, the notification opens but stays unread.
    if (isNew) void markRead(container, notification).catch(() => {});
    // A link can have a path that the member may not open. The permission is read at the moment of
    // the click, and without it the click only marks the notification as read.
    const path = notificationPath(link);
    if (path && container.read(mayOpenProvider)(path)) void navigator.push(path);
  }
  // The buttons are siblings because HTML does not allow one button inside another. A notification
  // without a title arrives with an empty one, and then the name of its category stands in, so
  // that there is something to read and to refer to.
  return (
    <div className={isNew ? `${styles.row} ${styles.unread}` : styles.row}>
      <button type="button" className={styles.open} onClick={open} data-testid={`notification-${id}`}>
        <span className={styles.dot}>
          {isNew && <VisuallyHidden>{t(texts.unreadNotification)}</VisuallyHidden>}
        </span>
        <span className={styles.words}>
          <span id={name} className={styles.title} dir="auto">
            {title || nameOfCode(t, staffEvents, category)}
          </span>
          {body && <span dir="auto">{body}</span>}
          <span className={styles.time}>{format.dateTime(createdAt)}</span>
        </span>
      </button>
      <NamedWith value={name}>
        <IconButton
          label={t(texts.dismiss)}
          icon={mdiClose}
          loading={dismissing.busy}
          onPress={dismissing.run}
          testId={`notification-dismiss-${id}`}
        />
      </NamedWith>
    </div>
  );
}
