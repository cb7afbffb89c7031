import { defaultZone, type Zone } from './zone.ts';

type Parts = Readonly<Record<'year' | 'month' | 'day' | 'hour' | 'minute', string>>;

/** Making a formatter takes longer than a hundred uses of it, and lists show thousands of dates. */
const formatters = new Map<Zone, Intl.DateTimeFormat>();

/** What a clock and a calendar in the zone show at an instant: two digits each, the year as it is. */
export function zonedParts(instant: number, zone: Zone = defaultZone): Parts {
  let formatter = formatters.get(zone);
  if (!formatter) {
    formatter = new Intl.DateTimeFormat('en-GB-u-ca-gregory-nu-latn', {
      timeZone: zone,
      hourCycle: 'h23',
      year: 'numeric',
      month: '2-digit',
      day: '2-digit',
      hour: '2-digit',
      minute: '2-digit',
    });
    formatters.set(zone, formatter);
  }
  return Object.fromEntries(
    formatter.formatToParts(instant).map(({ type, value }) => [type, value]),
  ) as Parts;
}
