import { defaultZone, type Zone } from './zone.ts';

type Parts = Readonly<Record<'year' | 'month' | 'day' | 'hour' | 'minute', string>>;

/** Creating a formatter takes longer than using it a hundred times, and lists show thousands of dates. */
const formatters = new Map<Zone, Intl.DateTimeFormat>();

/** The date and time in a time zone, with two digits each, apart from the year. */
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
