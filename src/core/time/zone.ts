import { currentSessionProvider } from '#core/auth/session.ts';
import { service } from '#core/providers/index.ts';

/** An IANA time zone name. */
export type Zone = string;

export const defaultZone: Zone = 'Africa/Algiers';

/** The zone of a stored name, or Algiers for one that this device does not know. */
export function zoneOf(name: string | null | undefined): Zone {
  if (!name) return defaultZone;
  try {
    return new Intl.DateTimeFormat('en', { timeZone: name }).resolvedOptions().timeZone;
  } catch {
    return defaultZone;
  }
}

/** The zone whose calendar the shop works by, whatever the device's own is. */
export const shopZoneProvider = service('shopZone', (ref) =>
  zoneOf(ref.watch(currentSessionProvider)?.tenant.timezone),
);
