import { ApiError } from '#core/api/api-error.ts';
import type { Notification } from './notification.ts';
import type { NotificationsApi } from './notifications-api.ts';

/**
 * Finds notifications that arrived after the app was started, whenever the unread count rises. Older unread ones are
 * not new.
 *
 *     const news = new NewNotifications(api);
 *     for (const notification of await news.at(unreadCount)) show(notification);
 */
export class NewNotifications {
  readonly #api: Pick<NotificationsApi, 'fetchPage'>;
  readonly #seen = new Set<string>();
  #last: number | undefined;
  #knowsOld = false;
  #isBusy = false;

  constructor(api: Pick<NotificationsApi, 'fetchPage'>) {
    this.#api = api;
  }

  async at(count: number): Promise<readonly Notification[]> {
    const hasRisen = this.#last === undefined || count > this.#last;
    this.#last = count;
    if (this.#isBusy || (this.#knowsOld && !hasRisen)) return [];
    this.#isBusy = true;
    try {
      const { notifications } = count > 0 ? await this.#api.fetchPage(true) : { notifications: [] };
      const fresh = notifications.filter(({ id }) => !this.#seen.has(id));
      for (const { id } of fresh) this.#seen.add(id);
      const news = this.#knowsOld ? fresh : [];
      this.#knowsOld = true;
      return news;
    } catch (error) {
      if (!(error instanceof ApiError)) throw error;
      // Tried again the next time the count rises.
      return [];
    } finally {
      this.#isBusy = false;
    }
  }
}
