import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { url } from '#core/api/url.ts';
import { asObject, optional } from '#core/data/json-fields.ts';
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
  const get = async (query: Record<string, string | undefined> = {}, part = '') =>
    asObject((await api.call({ path: path + part, query })) ?? {});
  const tell = async (method: 'POST' | 'DELETE', part: string) =>
    void (await api.send({ method, path: path + part }));
  return {
    async fetchPage(unreadOnly: boolean, cursor?: string): Promise<NotificationPage> {
      const answer = await get({ 'filter[unread]': unreadOnly ? '1' : undefined, cursor });
      return {
        notifications: (optional(answer, 'data', 'list') ?? []).map(readNotification),
        next: optional(answer, 'next_cursor', 'text'),
      };
    },
    async unreadCount(): Promise<number> {
      return Math.trunc(optional(await get({}, '/unread-count'), 'count', 'number') ?? 0);
    },
    markRead: (id: string) => tell('POST', url`/${id}/read`),
    markAllRead: () => tell('POST', '/read-all'),
    dismiss: (id: string) => tell('DELETE', url`/${id}`),
    async preferences(): Promise<Preferences> {
      return readPreferences(await get({}, '/preferences'));
    },
    /** Returns all preferences after the change. */
    async changePreference(event: string, channel: string, isOn: boolean): Promise<Preferences> {
      const body = { preferences: { [event]: { [channel]: isOn } } };
      const answer = await api.call({ method: 'PATCH', path: `${path}/preferences`, body });
      return readPreferences(asObject(answer ?? {}));
    },
    async registerPushToken(deviceId: string, token: string): Promise<void> {
      const body = { push_token: token, push_provider: 'fcm' };
      await api.send({ method: 'PUT', path: url`/api/v1/devices/${deviceId}/push-token`, body });
    },
  };
}
