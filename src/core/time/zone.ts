import { currentSessionProvider } from '#core/auth/session.ts';
import { service } from '#core/providers/index.ts';

/** An IANA time zone name. */
export type Zone = string;

export const defaultZone: Zone = 'Africa/Algiers';

/** The time zone with this name, or that of Algiers if the device does not know it. */
export function zoneOf(name: string | null | undefined): Zone {
  if (!name) return defaultZone;
  try {
    return new Intl.DateTimeFormat('en', { timeZone: name }).resolvedOptions().timeZone;
  } catch {
    return defaultZone;
  }
}

/** The shop's time zone, whatever that of the device is. */
export const shopZoneProvider = service('shopZone', (ref) =>
  zoneOf(ref.watch(currentSessionProvider)?.tenant.timezone),
);
