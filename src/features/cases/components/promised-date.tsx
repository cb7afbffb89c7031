/*
 * Offers the day a customer can come back as quick chips and a calendar, and holds no state of its
 * own: the caller passes the instant in and gets the new one through `onChange`. Chips and
 * calendar both turn a day into an instant with `promisedTime` in the shop's zone, so a day picked
 * in the calendar also selects the quick chip for that day.
 */
import { mdiCalendar, mdiClose } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { remove } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { addDays, dayOf } from '#core/time/day.ts';
import { todayProvider } from '#core/time/now.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { pickDay } from '#core/ui/calendar/pick-day.tsx';
import { Chip } from '#core/ui/chips/chip.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { promisedTime } from '../data/intake/promised-time.ts';

const otherDate = text('Autre date…', 'Other date…', 'تاريخ آخر…');
const promisedDate = text('Date promise', 'Promised date', 'التاريخ الموعود');
/** The choices offered, each with its number of days from today. */
const promisedIn = [
  [1, text('Demain', 'Tomorrow', 'غدًا')],
  [3, text('+3 j', '+3 d', '+3 أيام')],
  [7, text('+7 j', '+7 d', '+7 أيام')],
] as const;
const dateIsPast = text(
  'La date doit être dans le futur.',
  'The date must be in the future.',
  'يجب أن يكون التاريخ في المستقبل.',
);

interface PromisedDateProps {
  value: number | null;
  onChange: (promisedAt: number | null) => void;
  isPast?: boolean;
  /** Begins the test id of each control. */
  keyPrefix: string;
}

/** When the customer can come back: in a few days, or on a day of the calendar. */
export function PromisedDate({ value, onChange, isPast = false, keyPrefix }: PromisedDateProps) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const zone = useWatch(shopZoneProvider);
  const today = useWatch(todayProvider);

  // The instants are reckoned anew from the watched day, so a value is matched by its day and not
  // by the chip that set it. A date set with +3 d is two days away tomorrow, equals none of these
  // instants then, and shows as selected on the calendar chip.
  const soon = promisedIn.map(([days, label]) => ({
    days,
    label,
    instant: promisedTime(addDays(today, days), zone),
  }));
  const isSoon = soon.some(({ instant }) => instant === value);

  async function pick() {
    // A stored day before today would lie under `min`, so the calendar opens on today instead.
    const day = await pickDay(container, {
      title: t(promisedDate),
      initial: value === null || dayOf(value, zone) < today ? today : dayOf(value, zone),
      min: today,
      max: addDays(today, 365),
    });
    // Closing the calendar without a day leaves the value as it is; the date is taken out with the
    // clear button, which sends null.
    if (day) onChange(promisedTime(day, zone));
  }

  return (
    <FieldGroup label={t(promisedDate)} error={isPast ? t(dateIsPast) : undefined}>
      {soon.map(({ days, label, instant }) => (
        <Chip
          key={days}
          label={t(label)}
          selected={value === instant}
          onToggle={() => onChange(instant)}
          testId={`${keyPrefix}-promised-${days}`}
        />
      ))}
      <Chip
        label={value === null ? t(otherDate) : format.date(value)}
        icon={mdiCalendar}
        selected={value !== null && !isSoon}
        onToggle={pick}
        testId={`${keyPrefix}-promised-pick`}
      />
      {value !== null && (
        <IconButton
          label={t(remove)}
          icon={mdiClose}
          size="m"
          onPress={() => onChange(null)}
          testId={`${keyPrefix}-promised-clear`}
        />
      )}
    </FieldGroup>
  );
}
