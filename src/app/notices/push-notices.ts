/*
 * Connects push messaging with the session, the navigator and the sync engine. A message that
 * arrives is either a sync nudge or shown as a notification, with its data attached for a later
 * tap. Beside that, `PushRegistration` makes an attempt after each change of session or token, and
 * sends the token only if the member, device or token differs from what was last registered.
 */
import {
  type AuthSession,
  currentSessionProvider,
  isOffline,
  serverSessionProvider,
} from '#core/auth/session.ts';
import { readJson } from '#core/data/json.ts';
import { pushMessagingProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { readLink } from '#features/notifications/data/notification.ts';
import { notificationsApiProvider } from '#features/notifications/data/notifications-api.ts';
import { notificationPath } from '#features/notifications/notification-path.ts';
import { notificationsPath } from '#features/notifications/paths.ts';
import type { PushData, PushMessaging } from '#platform/push-messaging.ts';
import { appNavigatorProvider } from '../navigator.ts';

/** Registers this phone for push notifications, and opens the page of a notification that is tapped. */
export const pushNoticesProvider = service('pushNotices', (ref) => {
  const messaging = ref.read(pushMessagingProvider);
  if (!messaging) return;
  const api = ref.watch(notificationsApiProvider);

  function open(data: PushData): void {
    const id = data.notification_id;
    // The page opens without waiting for this request, and a failure of it is ignored.
    if (id && ref.read(serverSessionProvider)) void api.markRead(id).catch(() => {});
    const link = readLink(readJson(data.link));
    ref.read(appNavigatorProvider).go(notificationPath(link) ?? notificationsPath);
  }

  function receive(data: PushData): void {
    if (data.type === 'sync.nudge') {
      // A missing or unreadable version gives NaN and is passed on as undefined, while `'42'`
      // becomes 42.
      const version = Number.parseInt(data.latest_version ?? '', 10);
      void ref.read(syncEngineProvider).onNudge(Number.isNaN(version) ? undefined : version);
      return;
    }
    const { notification_id: tag = '', title = '', body = '' } = data;
    void messaging?.show({ tag, title, body, data }).catch(() => {});
  }

  const registration = new PushRegistration(messaging, api.registerPushToken);
  ref.listen(currentSessionProvider, registration.follow);
  // The listener covers later changes; the session that is already there is handed over here.
  registration.follow(ref.read(currentSessionProvider));
  for (const end of [messaging.onOpened(open), messaging.onMessage(receive), registration.end]) {
    ref.onDispose(end);
  }
  void messaging.startedBy().then((data) => data && open(data));
});

/** Tells the server the push token of this device for the signed-in member. */
class PushRegistration {
  readonly #messaging: PushMessaging;
  readonly #register: (deviceId: string, token: string) => Promise<void>;
  readonly end: () => void;
  #session: AuthSession | undefined;
  #token: string | undefined;
  /**
   * The key of the last registration that succeeded.
   */
  #registered = '';
  #hasAsked = false;
  #last = Promise.resolve();

  constructor(messaging: PushMessaging, register: (deviceId: string, token: string) => Promise<void>) {
    this.#messaging = messaging;
    this.#register = register;
    this.end = messaging.onToken((token) => {
      this.#token = token;
      this.#attempt();
    });
  }

  readonly follow = (session: AuthSession | undefined): void => {
    this.#session = session;
    this.#attempt();
  };

  /** One request at a time. After an error, the next session or token leads to another attempt. */
  #attempt(): void {
    // The catch keeps the chain resolved. After a rejection, `then` would skip every later
    // attempt.
    this.#last = this.#last.then(() => this.#tell()).catch(() => {});
  }

  async #tell(): Promise<void> {
    // Read when the attempt has its turn, so a queued one uses the latest session.
    const session = this.#session;
    if (!session || isOffline(session)) return;
    if (!this.#hasAsked) {
      // Set before waiting, so that a failed request for permission is not repeated either.
      this.#hasAsked = true;
      await this.#messaging.askPermission();
    }
    this.#token ??= await this.#messaging.token();
    if (!this.#token) return;
    // Tenant and user belong to the key, so another member on the same device registers again with
    // the same token.
    const key = [session.tenant.id, session.user.id, session.device.id, this.#token].join('|');
    if (key === this.#registered) return;
    await this.#register(session.device.id, this.#token);
    // Stored only after success, so the next attempt repeats a failed request.
    this.#registered = key;
  }
}
