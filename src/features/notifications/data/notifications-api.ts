/*
 * Turns each request about notifications into a call of the shared API client. Answers with
 * content pass through a reader that checks them and gives typed values, while marking and
 * dismissing share one small helper. Nothing is remembered between calls, so whoever changes
 * something must also refresh the lists and the count that are on screen. The `next` of a page
 * goes back into `fetchPage` as the cursor for the page after it.
 */
import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { done } from '#core/api/own-answer.ts';
import { url } from '#core/api/url.ts';
import { asObject, optional, required } from '#core/data/json-fields.ts';
import { service } from '#core/providers/index.ts';
import { type Notification, readNotification } from './notification.ts';
import { type Preferences, readPreferences } from './preferences.ts';

const path = '/api/v1/notifications';

export interface NotificationPage {
  readonly notifications: readonly Notification[];
  /** Undefined on the last page. */
  readonly next: string | undefined;
}

export type NotificationsApi = ReturnType<typeof createNotificationsApi>;

export const notificationsApiProvider = service('notificationsApi', (ref) =>
  createNotificationsApi(ref.watch(apiClientProvider)),
);

/** Calls the server, which is the only place that stores notifications. */
function createNotificationsApi(api: ApiClient) {
  // `part` is appended to `path` unchanged, so it must begin with a slash: '/read-all' gives
  // '/api/v1/notifications/read-all'.
  const tell = (method: 'POST' | 'DELETE', part: string) =>
    api.call({ method, path: path + part, read: done });
  return {
    fetchPage: (unreadOnly: boolean, cursor?: string): Promise<NotificationPage> =>
      api.call({ path, query: { 'filter[unread]': unreadOnly ? '1' : undefined, cursor }, read: readPage }),
    unreadCount: (): Promise<number> =>
      api.call({
        path: `${path}/unread-count`,
        // Keeps the count a whole number: an answer of 2.9 becomes 2.
        read: (answer) => Math.trunc(required(asObject(answer), 'count', 'number')),
      }),
    markRead: (id: string) => tell('POST', url`/${id}/read`),
    markAllRead: () => tell('POST', '/read-all'),
    dismiss: (id: string) => tell('DELETE', url`/${id}`),
    preferences: (): Promise<Preferences> => api.call({ path: `${path}/preferences`, read: readPreferences }),
    /** Returns all preferences after the change. */
    changePreference(event: string, channel: string, isOn: boolean): Promise<Preferences> {
      // Sends just the box that changed. Turning on 'push' for an event 'x' gives { preferences: {
      // x: { push: true } } }.
      const body = { preferences: { [event]: { [channel]: isOn } } };
      return api.call({ method: 'PATCH', path: `${path}/preferences`, body, read: readPreferences });
    },
    async registerPushToken(deviceId: string, token: string): Promise<void> {
      const body = { push_token: token, push_provider: 'fcm' };
      // Hides the module's `path` on purpose of scope: this address lies under devices, not under
      // notifications.
      const path = url`/api/v1/devices/${deviceId}/push-token`;
      await api.call({ method: 'PUT', path, body, read: done });
    },
  };
}

/**
 * An entry whose `created_at` is not a time makes `readNotification` throw. Nothing catches that
 * here, so the whole page fails instead of silently lacking one entry.
 */
function readPage(value: unknown): NotificationPage {
  const answer = asObject(value);
  return {
    notifications: required(answer, 'data', 'list').map(readNotification),
    next: optional(answer, 'next_cursor', 'text'),
  };
}
