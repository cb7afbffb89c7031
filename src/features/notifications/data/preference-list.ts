import { type Container, liveBy, state } from '#core/providers/index.ts';
import { listeningMemberProvider } from './listening-member.ts';
import { notificationsApiProvider } from './notifications-api.ts';
import type { NotificationChannel, Preferences } from './preferences.ts';

const none: Preferences = new Map();

/** The server's answer to the last change, which contains all preferences. */
const answeredProvider = state<Preferences | undefined>(
  'answeredPreferences',
  (ref) => {
    ref.watch(listeningMemberProvider);
    return undefined;
  },
  { whileWatched: true },
);

/** How the member wants to be notified of each event. */
export const preferencesProvider = liveBy(
  'notificationPreferences',
  listeningMemberProvider,
  none,
  async (ref) => ref.watch(answeredProvider) ?? ref.watch(notificationsApiProvider).preferences(),
);

export async function setPreference(
  container: Container,
  event: string,
  channel: NotificationChannel,
  isOn: boolean,
): Promise<void> {
  const answered = await container.read(notificationsApiProvider).changePreference(event, channel, isOn);
  container.set(answeredProvider, answered);
}
