/*
 * Shows one month as a grid of day buttons and reports the picked day through `onPick`. Everything
 * turns on `current`: it decides which month is shown, which day can be reached with Tab, and
 * where the arrow keys and the turning buttons start from. The marked days belong to the caller,
 * so a pick changes the marks only once new `from` and `to` come in.
 */
import { mdiChevronDoubleLeft, mdiChevronDoubleRight, mdiChevronLeft, mdiChevronRight } from '@mdi/js';
import { type KeyboardEvent, type Ref, useState } from 'react';
import { flushSync } from 'react-dom';
import { useLanguage, useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useWatch } from '#core/providers/react.tsx';
import { addDays, type Day } from '#core/time/day.ts';
import { todayProvider } from '#core/time/now.ts';
import { IconButton } from '../actions/icon-button.tsx';
import styles from './calendar.module.css';
import { addMonths, clampDay, dayNamer, monthOf } from './calendar-days.ts';

/**
 * The order counts: the component takes the finished buttons apart by position, as year back,
 * month back, month on and year on.
 */
const turns = [
  {
    months: -12,
    icon: mdiChevronDoubleLeft,
    label: text('Année précédente', 'Previous year', 'السنة السابقة'),
  },
  { months: -1, icon: mdiChevronLeft, label: text('Mois précédent', 'Previous month', 'الشهر السابق') },
  { months: 1, icon: mdiChevronRight, label: text('Mois suivant', 'Next month', 'الشهر التالي') },
  { months: 12, icon: mdiChevronDoubleRight, label: text('Année suivante', 'Next year', 'السنة التالية') },
];

interface CalendarProps {
  /** The marked days: a single one, or all from the first to the last. */
  from?: Day | undefined;
  /**
   * Left out, it equals `from`, so a single day is marked.
   */
  to?: Day | undefined;
  /**
   * Both limits can be picked themselves. A missing one leaves that side open.
   */
  min?: Day | undefined;
  max?: Day | undefined;
  onPick: (day: Day) => void;
  /** The day on which keyboard use starts. */
  ref?: Ref<HTMLButtonElement>;
}

/** A month in which a day can be picked, with the weeks and names of the present language. */
export function Calendar({ from, to = from, min, max, onPick, ref }: CalendarProps) {
  const t = useText();
  const language = useLanguage();
  const today = useWatch(todayProvider);
  // The props count only for the first render; later changes to them don't turn the page. It opens
  // on the last marked day, or else today, moved inside the limits.
  const [current, setCurrent] = useState(clampDay(to ?? today, min, max));
  const { days, startColumn } = monthOf(current, language);
  const nameMonth = dayNamer(language, { month: 'long', year: 'numeric' });
  const nameWeekday = dayNamer(language, { weekday: 'narrow' });
  const nameDay = dayNamer(language, { dateStyle: 'full' });
  // `clampDay` returns a day within the limits unchanged, so any difference means that it lies
  // outside.
  const outside = (day: Day) => day !== clampDay(day, min, max);

  function move(event: KeyboardEvent<HTMLElement>) {
    // Arabic runs from right to left, so there the right arrow goes from the 18th to the 17th.
    const forward = language === 'ar' ? -1 : 1;
    const next: Record<string, Day> = {
      ArrowRight: addDays(current, forward),
      ArrowLeft: addDays(current, -forward),
      ArrowDown: addDays(current, 7),
      ArrowUp: addDays(current, -7),
      PageDown: addMonths(current, event.shiftKey ? 12 : 1),
      PageUp: addMonths(current, event.shiftKey ? -12 : -1),
    };
    const day = next[event.key];
    // Other keys, such as Tab and Enter, keep their usual effect.
    if (!day) return;
    event.preventDefault();
    const grid = event.currentTarget;
    // The new day must be in the DOM before the next line looks for it, or the focus would go to
    // the old one. Page Down on 31 January 2026 first renders February, then focuses the 28th.
    flushSync(() => setCurrent(clampDay(day, min, max)));
    grid.querySelector<HTMLElement>('[tabindex="0"]')?.focus();
  }

  const [yearBack, monthBack, monthOn, yearOn] = turns.map(({ months, icon, label }) => {
    const target = addMonths(current, months);
    // A turn is offered only if it still leads to another month after clamping. From 2026-03-18
    // with `max` 2026-03-25, the next month's 2026-04-18 becomes 2026-03-25, the same month, so
    // the button gets no `onPress`. With `max` 2026-04-05 it would go to that day.
    const reachable = clampDay(target, min, max).slice(0, 7) !== current.slice(0, 7);
    return (
      <IconButton
        key={months}
        label={t(label)}
        icon={icon}
        onPress={reachable ? () => setCurrent(clampDay(target, min, max)) : undefined}
      />
    );
  });

  // The weekday names are taken from seven real days that start in the first column. For March
  // 2026 in French `startColumn` is 7, so they run from Monday the 2nd to Sunday the 8th.
  return (
    <div className={styles.calendar}>
      <div className={styles.head}>
        {yearBack}
        {monthBack}
        <p className={styles.month} aria-live="polite">
          {nameMonth(current)}
        </p>
        {monthOn}
        {yearOn}
      </div>
      <div className={styles.days} aria-hidden="true">
        {Array.from({ length: 7 }, (_, column) => addDays(days[0]!, column + 8 - startColumn)).map((day) => (
          <span key={day} className={styles.weekday}>
            {nameWeekday(day)}
          </span>
        ))}
      </div>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the arrow keys move between the buttons in it */}
      <div className={styles.days} onKeyDown={move}>
        {days.map((day, index) => {
          // Days are written as year, month and date with leading zeros, so comparing the strings
          // compares the dates. Both ends are included.
          const chosen = from !== undefined && to !== undefined && day >= from && day <= to;
          const end = day === from || day === to;
          return (
            <button
              key={day}
              ref={day === current ? ref : undefined}
              type="button"
              className={[
                styles.day,
                chosen && (end ? styles.end : styles.between),
                day === today && styles.today,
              ]
                .filter(Boolean)
                .join(' ')}
              style={index === 0 ? { gridColumnStart: startColumn } : undefined}
              tabIndex={day === current ? 0 : -1}
              disabled={outside(day)}
              aria-label={nameDay(day)}
              aria-pressed={chosen}
              aria-current={day === today ? 'date' : undefined}
              onClick={() => {
                // Moves the Tab stop to the clicked day, so that the arrow keys go on from there.
                setCurrent(day);
                onPick(day);
              }}
              data-testid={`day-${day}`}
            >
              {Number(day.slice(8))}
            </button>
          );
        })}
      </div>
    </div>
  );
}
