import { staffEvents } from '#core/codes/staff-events.ts';
import { boolean, code, json, nullable, string, timestamp, uuid } from '#core/db/column.ts';
import { localTable } from '#core/db/table.ts';

/** Notifications for members. Dismissed ones stay, so that nobody is told about the same thing twice. */
export const notifications = localTable('server_notifications', {
  order: 113,
  key: ['userId', 'event', 'subject'],
  columns: {
    id: uuid(),
    userId: uuid(),
    event: code(staffEvents),
    /** Identifies the event, so that it is only reported once. */
    subject: string(),
    title: string(),
    body: string(),
    /** The page that the notification opens, in the form that the app reads. */
    link: json({ default: '{}' }),
    createdAt: timestamp(),
    readAt: nullable(timestamp()),
    dismissedAt: nullable(timestamp()),
  },
});

/** The kinds of notifications that a member turned on or off. Without a row, the default applies. */
export const notificationChoices = localTable('server_notification_choices', {
  order: 114,
  key: ['userId', 'event', 'channel'],
  columns: { userId: uuid(), event: string(), channel: string(), isOn: boolean() },
});

/** Devices that want push notifications. This server sends none. */
export const pushTokens = localTable('server_push_tokens', {
  order: 115,
  key: ['deviceId'],
  columns: { deviceId: uuid(), userId: uuid(), token: string() },
});
