/*
 * Asks for the channel, the outcome and a note, and for a day and time if the customer wants to be
 * called back. Choosing a channel goes through `reachedBy`, which may set or clear the outcome
 * along with it. The callback day follows the typed time until somebody picks a day by hand. That
 * choice is remembered in the outer component, because the callback fields disappear whenever
 * another outcome is chosen.
 */
import { useState } from 'react';
import { contactChannels, contactOutcomes } from '#core/codes/contacts.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { clockProvider } from '#core/time/clock.ts';
import { addDays, type Day } from '#core/time/day.ts';
import { todayProvider } from '#core/time/now.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { ChipField } from '#core/ui/fields/chip-field.tsx';
import { DateField } from '#core/ui/fields/date-field.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { TimeField } from '#core/ui/fields/time-field.tsx';
import type { FormFields } from '#core/ui/form/form-fields.ts';
import { type ContactForm, nextDayAt, reachedBy } from './contact-form.ts';
import * as texts from './texts.ts';

/** How the customer was contacted, and with what result. */
export function ContactFields({ form, required }: { form: FormFields<ContactForm>; required: boolean }) {
  const t = useText();
  const today = useWatch(todayProvider);
  // A form that opens with a day other than today counts as picked, so typing a time does not
  // overwrite that day. The comparison is made once, on the first render; a change of date later
  // on does not alter it.
  const [isDayPicked, setDayPicked] = useState(form.values.callbackDay !== today);
  return (
    <>
      <ChipField
        {...form.field('channel')}
        onChange={(channel) => form.change(reachedBy(channel, form.values))}
        label={t(texts.fields.channel)}
        options={codeOptions(t, contactChannels, 'contact-channel')}
        required={required}
      />
      <ChipField
        {...form.field('outcome')}
        label={t(texts.fields.outcome)}
        options={codeOptions(t, contactOutcomes, 'contact-outcome')}
        required={required}
      />
      {form.values.outcome === 'call_back' && (
        <CallbackFields form={form} isDayPicked={isDayPicked} onPickDay={() => setDayPicked(true)} />
      )}
      <TextField
        {...form.field('note')}
        label={t(texts.fields.note)}
        lines={2}
        maxLength={textLimits.repair.contactNote}
        testId="contact-note"
      />
    </>
  );
}

interface CallbackFieldsProps {
  form: FormFields<ContactForm>;
  /** Until then, the day follows the time. */
  isDayPicked: boolean;
  /**
   * Called before the day is stored, even if the day chosen is the one already shown.
   */
  onPickDay: () => void;
}

function CallbackFields({ form, isDayPicked, onPickDay }: CallbackFieldsProps) {
  const t = useText();
  const container = useContainer();
  const today = useWatch(todayProvider);

  // Picking today by hand also ends the link to the time: a time that has already passed then
  // leaves the day at today.
  function pickDay(callbackDay: Day) {
    onPickDay();
    form.change({ callbackDay });
  }

  // Reads the clock at the moment of typing, since a time taken at rendering could be out of date
  // by then. At 16:00, typing 10:00 moves the day to tomorrow and 18:30 sets it to today, both by
  // the clocks of the shop's zone.
  function typeTime(callbackTime: string | undefined) {
    const now = container.read(clockProvider)();
    const zone = container.read(shopZoneProvider);
    // Clearing the time gives no day to work out, so the day stays as it was.
    const follows = callbackTime !== undefined && !isDayPicked;
    // Day and time go into one change, so the form does not pass through a state with the new time
    // and the old day.
    form.change({ callbackTime, ...(follows && { callbackDay: nextDayAt(callbackTime, now, zone) }) });
  }

  return (
    <>
      <DateField
        {...form.field('callbackDay')}
        onChange={pickDay}
        label={t(texts.fields.callbackDay)}
        min={today}
        max={addDays(today, 365)}
        required
        testId="contact-callback"
      />
      <TimeField
        {...form.field('callbackTime')}
        onChange={typeTime}
        label={t(texts.fields.callbackTime)}
        required
        testId="contact-callback-time"
      />
    </>
  );
}
