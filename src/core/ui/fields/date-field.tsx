/*
 * Shows a chosen day and lets the user pick another, through the device's own picker on touch
 * devices and through a calendar in a popover elsewhere. The parent owns the day; the only state
 * kept here is whether the popover is open. A pick in the calendar goes to `onChange` and then
 * closes the popover, while the back action closes it and leaves the day as it was.
 */
import { Popover } from '@base-ui/react/popover';
import { mdiCalendar } from '@mdi/js';
import { useId, useRef, useState } from 'react';
import { useLanguage } from '#core/l10n/language.ts';
import { useBack } from '#core/navigation/navigator.ts';
import type { Day } from '#core/time/day.ts';
import { formatDay } from '#core/time/format-date.ts';
import { Calendar } from '../calendar/calendar.tsx';
import styles from './date-field.module.css';
import { NativePicker } from './native-picker.tsx';
import { PickerBox, type PickerProps } from './picker-box.tsx';
import select from './select-field.module.css';
import field from './text-field.module.css';
import { isTouchDevice } from './touch-device.ts';

interface DateFieldProps extends PickerProps {
  value: Day | undefined;
  /**
   * Never receives an empty day: `NativePicker` drops the empty value of a cleared input, so a day
   * can be replaced here but not removed.
   */
  onChange: (day: Day) => void;
  min?: Day;
  max?: Day;
}

/**
 * A calendar day.
 *
 *     <DateField label={t(texts.validUntil)} value={validUntil} onChange={setValidUntil} min={today} />
 */
export function DateField({ value, onChange, min, max, ...props }: DateFieldProps) {
  const language = useLanguage();
  // Links the trigger with the label and message that `PickerBox` renders. The touch branch does
  // not use it, as `NativePicker` makes its own.
  const id = useId();
  const [open, setOpen] = useState(false);
  // A handler is registered only while the popover is open, so a closed field does not take part
  // in going back.
  useBack(open ? () => setOpen(false) : undefined);
  // `Calendar` receives this ref and the popup uses it as `initialFocus`, so the focus moves into
  // the calendar on opening.
  const current = useRef<HTMLButtonElement>(null);
  const shown = value && formatDay(value, language);
  // This return has to stay below the hooks, because React needs the same hooks in the same order
  // on each render.
  if (isTouchDevice()) {
    return (
      <NativePicker
        {...props}
        type="date"
        icon={mdiCalendar}
        value={value}
        shown={shown}
        onChange={onChange}
        min={min}
        max={max}
      />
    );
  }
  return (
    <PickerBox {...props} id={id} icon={mdiCalendar} filled={value !== undefined}>
      <Popover.Root open={open} onOpenChange={setOpen}>
        <Popover.Trigger
          id={id}
          className={`${field.control} ${select.trigger}`}
          disabled={props.disabled}
          aria-labelledby={`${id}-label ${id}`}
          aria-describedby={`${id}-message`}
          aria-invalid={props.error !== undefined}
          data-testid={props.testId}
        >
          {shown}
        </Popover.Trigger>
        <Popover.Portal>
          <Popover.Positioner sideOffset={4} align="start" alignOffset={-12} className={styles.positioner}>
            <Popover.Popup className={styles.popup} initialFocus={current}>
              <Calendar
                from={value}
                min={min}
                max={max}
                ref={current}
                onPick={(day) => {
                  onChange(day);
                  // The popover reports only its own opening and closing through `onOpenChange`,
                  // so a pick has to close it explicitly.
                  setOpen(false);
                }}
              />
            </Popover.Popup>
          </Popover.Positioner>
        </Popover.Portal>
      </Popover.Root>
    </PickerBox>
  );
}
