/*
 * Shows the day and time fields in their various states, with local state in place of a form.
 * Several samples share one value, so a change in one of them shows up in the others. The button
 * opens the same choice of a day without a field and writes its result into the shared day.
 */
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import type { Day } from '#core/time/day.ts';
import { IntentButton } from '../actions/intent-button.tsx';
import { pickDay } from '../calendar/pick-day.tsx';
import { Sample } from '../gallery/sample.tsx';
import { DateField } from './date-field.tsx';
import { TimeField } from './time-field.tsx';

const promised = text('Date promise', 'Promised date', 'الموعد المحدد');
const callBack = text('Rappeler à', 'Call back at', 'معاودة الاتصال في');
const past = text('Cette date est passée.', 'This date has passed.', 'هذا التاريخ قد مضى.');

export function DateTimeFieldsGallery() {
  const t = useText();
  const container = useContainer();
  // Shared by the filled, invalid and disabled fields and by the `pickDay` button. The button
  // falls back to the present `day` when the picker resolves to nothing, so dismissing it does not
  // empty the fields. The initial day lies within the first field's `min` and `max`.
  const [day, setDay] = useState<Day | undefined>('2026-03-18');
  // Separate from `day`, so that the required field starts out empty whatever the others show.
  const [none, setNone] = useState<Day>();
  // Only the first time field displays this. The second has a fixed `undefined` and stays empty,
  // though a time entered there is stored here.
  const [time, setTime] = useState<string | undefined>('18:30');
  return (
    <>
      <Sample name="day: filled, empty, invalid, disabled">
        <DateField
          label={t(promised)}
          value={day}
          onChange={setDay}
          min="2026-02-10"
          max="2027-03-10"
          testId="date"
        />
        <DateField label={t(promised)} value={none} onChange={setNone} required />
        <DateField label={t(promised)} value={day} onChange={setDay} error={t(past)} />
        <DateField label={t(promised)} value={day} onChange={setDay} disabled />
        <IntentButton
          label="pickDay"
          variant="outline"
          testId="pick-day"
          onPress={async () => setDay((await pickDay(container, { initial: day })) ?? day)}
        />
      </Sample>
      <Sample name="time">
        <TimeField label={t(callBack)} value={time} onChange={setTime} testId="time" />
        <TimeField label={t(callBack)} value={undefined} onChange={setTime} />
      </Sample>
    </>
  );
}
