import { type Weekday, weekdays } from '#core/codes/weekdays.ts';
import { isJsonObject } from '#core/data/json.ts';
import { textOf } from '#core/data/json-values.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { setting } from '#core/shop/tenant-settings.ts';

// Settings that the app only displays. They are changed on the website, and applied by the server.

export const mapLinkSetting = setting('shop.map_url', textOf);

/**
 * The opening hours by day, such as `09:00–12:00, 13:00–18:00`. Days without an entry are closed. Undefined if the shop
 * has not set any.
 */
export const openingHoursSetting = setting('shop.opening_hours', (stored) =>
  isJsonObject(stored) ? readHours(stored) : undefined,
);

function readHours(stored: Readonly<Record<string, unknown>>): ReadonlyMap<Weekday, string> {
  const open = weekdays.all.flatMap((day): [Weekday, string][] => {
    const spans = stored[day];
    if (!Array.isArray(spans) || spans.length === 0) return [];
    const known = spans.filter((span) => Array.isArray(span) && span.length === 2);
    return [[day, known.map((span) => isolate(span.join('–'))).join(', ')]];
  });
  return new Map(open);
}

export const webSessionSetting = setting('security.web_session_minutes', 120);
