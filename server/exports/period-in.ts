import type { JsonObject } from '#core/data/json.ts';
import { required } from '#core/data/json-fields.ts';
import { text } from '#core/l10n/text.ts';
import { addDays, type Day } from '#core/time/day.ts';
import { customPeriod, type Period } from '#core/time/period.ts';
import type { Zone } from '#core/time/zone.ts';
import { invalid } from '../http/refusal.ts';

const invalidPeriod = text(
  'Période invalide : la fin doit suivre le début, sur 1 an au plus.',
  'Invalid period: the end must follow the start, 1 year at most.',
  'فترة غير صالحة: يجب أن تلي النهاية البداية، لمدة سنة كحد أقصى.',
);

/** The days `from` and `to` of a request: a year at most, which can have 366 days. */
export function periodIn(request: JsonObject, zone: Zone): Period {
  const [from, to] = [required(request, 'from', 'text'), required(request, 'to', 'text')];
  if (!isDay(from) || !isDay(to) || to < from || to > addDays(from, 365))
    throw invalid({ to: invalidPeriod });
  return customPeriod(from, to, zone);
}

function isDay(text: string): text is Day {
  return /^\d{4}-\d\d-\d\d$/.test(text) && !Number.isNaN(Date.parse(text));
}
