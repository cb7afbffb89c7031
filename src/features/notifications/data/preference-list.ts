import { type Container, liveBy } from '#core/providers/index.ts';
import { listeningMemberProvider } from './listening-member.ts';
import { notificationsApiProvider } from './notifications-api.ts';
import type { NotificationChannel, Preferences } from './preferences.ts';

const none: Preferences = new Map();

/** In what the member wants to be told of each event. */
export const preferencesProvider = liveBy('notificationPreferences', listeningMemberProvider, none, (ref) =>
  ref.watch(notificationsApiProvider).preferences(),
);

export async function setPreference(
  container: Container,
  event: string,
  channel: NotificationChannel,
  isOn: boolean,
): Promise<void> {
  await container.read(notificationsApiProvider).changePreference(event, channel, isOn);
  container.refresh(preferencesProvider);
}
