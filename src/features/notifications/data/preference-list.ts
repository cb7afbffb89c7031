import { type Container, liveBy, state } from '#core/providers/index.ts';
import { listeningMemberProvider } from './listening-member.ts';
import { notificationsApiProvider } from './notifications-api.ts';
import type { NotificationChannel, Preferences } from './preferences.ts';

const none: Preferences = new Map();

/** All preferences as the server answered the last change, while the member looks at them. */
const answeredProvider = state<Preferences | undefined>(
  'answeredPreferences',
  (ref) => {
    ref.watch(listeningMemberProvider);
    return undefined;
  },
  { whileWatched: true },
);

/** In what the member wants to be told of each event. */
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
