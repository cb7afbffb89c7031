import { isJsonObject, type JsonObject } from '#core/data/json.ts';
import { asObject, required } from '#core/data/json-fields.ts';

/** A notification in the app, or one that the device shows by itself. */
export type NotificationChannel = 'in_app' | 'push';

export const notificationChannels: readonly NotificationChannel[] = ['in_app', 'push'];

export interface Preference {
  readonly enabled: boolean;
  /** Whether the shop requires it. */
  readonly locked: boolean;
}

export type EventPreferences = Partial<Readonly<Record<NotificationChannel, Preference>>>;

/** By event, in the server's order. */
export type Preferences = ReadonlyMap<string, EventPreferences>;

export function readPreferences(answer: unknown): Preferences {
  const events = Object.entries(required(asObject(answer), 'data', 'object'));
  return new Map(
    events.flatMap(([event, channels]) => (isJsonObject(channels) ? [[event, readChannels(channels)]] : [])),
  );
}

function readChannels(channels: JsonObject) {
  const known = notificationChannels.flatMap((channel) => {
    const preference = channels[channel];
    if (!isJsonObject(preference)) return [];
    return [[channel, { enabled: preference.enabled === true, locked: preference.locked === true }]];
  });
  return Object.fromEntries(known) as Partial<Record<NotificationChannel, Preference>>;
}

/** A required notification cannot be turned off, but it can be turned on again. */
export function mayChange({ enabled, locked }: Preference): boolean {
  return !(enabled && locked);
}
