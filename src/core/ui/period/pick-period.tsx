/*
 * Asks for two days in a dialog and returns them as a custom period. `pickPeriod` brings the given
 * days into the allowed range, opens the dialog and waits. `PeriodDialog` keeps the range in its
 * state, updates it through `pickInRange` with each picked day, and passes it to `close` when
 * applied.
 */
import { useState } from 'react';
import { useLanguage, useText } from '#core/l10n/language.ts';
import { apply } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import type { Day } from '#core/time/day.ts';
import { formatDay } from '#core/time/format-date.ts';
import { customPeriod, type Period } from '#core/time/period.ts';
import { Calendar } from '../calendar/calendar.tsx';
import { clampDay } from '../calendar/calendar-days.ts';
import { ModalScaffold } from '../modal/modal-scaffold.tsx';
import { useClose } from '../modal/modal-scope.ts';
import { showModal } from '../modal/show-modal.ts';
import styles from './pick-period.module.css';
import { type DayRange, pickInRange } from './pick-range.ts';

export const periodLabel = text('Période', 'Period', 'الفترة');
const fromLabel = text('Du', 'From', 'من');
const toLabel = text('Au', 'To', 'إلى');

/**
 * Limits both the initial range and the calendar, so the two have to stay in step.
 */
const earliest: Day = '2000-01-01';

/** Asks for the first and last day of a period, which cannot be after today. */
export async function pickPeriod(
  container: Container,
  { from, to, zone }: Period,
  today: Day,
): Promise<Period | undefined> {
  // The end comes first because it then limits the start. With today at 2026-03-10, a period from
  // 2026-03-12 to 2026-03-20 becomes 2026-03-10 at both ends.
  const last = clampDay(to, earliest, today);
  const initial = { from: clampDay(from, earliest, last), to: last };
  const dialog = <PeriodDialog initial={initial} today={today} />;
  const range = await showModal<DayRange>(container, dialog, { size: 's' });
  // No range gives `undefined`, which `PeriodPicker` takes as no change.
  return range && customPeriod(range.from, range.to, zone);
}

function PeriodDialog({ initial, today }: { initial: DayRange; today: Day }) {
  const t = useText();
  const language = useLanguage();
  const close = useClose<DayRange>();
  // `initial` only sets the first value; later picks stay in the dialog until they are applied.
  const [range, setRange] = useState(initial);
  return (
    <ModalScaffold title={t(periodLabel)} primaryLabel={t(apply)} onPrimary={() => close(range)}>
      <dl className={styles.ends}>
        <div>
          <dt>{t(fromLabel)}</dt>
          <dd>{formatDay(range.from, language)}</dd>
        </div>
        <div>
          <dt>{t(toLabel)}</dt>
          <dd>{range.open ? '…' : formatDay(range.to, language)}</dd>
        </div>
      </dl>
      <Calendar
        from={range.from}
        to={range.to}
        min={earliest}
        max={today}
        onPick={(day) => setRange(pickInRange(range, day))}
      />
    </ModalScaffold>
  );
}
