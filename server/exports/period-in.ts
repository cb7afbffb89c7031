/*
 * Turns the `from` and `to` days of a request into a period, or refuses the request before one is
 * built.
 */
import type { JsonObject } from '#core/data/json.ts';
import { required } from '#core/data/json-fields.ts';
import { text } from '#core/l10n/text.ts';
import { DAY } from '#core/time/durations.ts';
import { customPeriod, type Period } from '#core/time/period.ts';
import type { Zone } from '#core/time/zone.ts';
import { invalid } from '../http/refusal.ts';

const invalidPeriod = text(
  'Période invalide : la fin doit suivre le début, sur 1 an au plus.',
  'Invalid period: the end must follow the start, 1 year at most.',
  'فترة غير صالحة: يجب أن تلي النهاية البداية، لمدة سنة كحد أقصى.',
);

/** The period from `from` to `to` of a request, in the right order and at most `most` days long. */
export function periodIn(request: JsonObject, zone: Zone, most = Number.POSITIVE_INFINITY): Period {
  const from = required(request, 'from', 'text');
  const to = required(request, 'to', 'text');
  // Both days count, so the same day twice gives 0 + 1 = 1.
  const days = (Date.parse(to) - Date.parse(from)) / DAY + 1;
  const areDays = [from, to].every((day) => /^\d{4}-\d\d-\d\d$/.test(day));
  // The range test is negated so that NaN is refused too: 2026-13-01 has the right form but parses
  // to no date.
  if (!areDays || !(days >= 1 && days <= most)) throw invalid({ to: invalidPeriod });
  return customPeriod(from, to, zone);
}
