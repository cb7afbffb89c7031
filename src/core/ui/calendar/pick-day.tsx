import { useEffect, useRef } from 'react';
import { useText } from '#core/l10n/language.ts';
import { date } from '#core/l10n/words.ts';
import type { Container } from '#core/providers/index.ts';
import type { Day } from '#core/time/day.ts';
import { ModalScaffold } from '../modal/modal-scaffold.tsx';
import { useClose } from '../modal/modal-scope.ts';
import { showModal } from '../modal/show-modal.ts';
import { Calendar } from './calendar.tsx';

interface DayQuestion {
  /** "Date" by default. */
  title?: string;
  initial?: Day;
  min?: Day;
  max?: Day;
}

/**
 * Asks for a day; undefined if the user cancels. For buttons that show a day; forms use a `DateField`.
 *
 *     const day = await pickDay(container, { initial: promised, min: today });
 */
export function pickDay(container: Container, question: DayQuestion = {}): Promise<Day | undefined> {
  return showModal<Day>(container, <DayDialog {...question} />, { size: 's' });
}

function DayDialog({ title, initial, min, max }: DayQuestion) {
  const t = useText();
  const close = useClose<Day>();
  const current = useRef<HTMLButtonElement>(null);
  useEffect(() => current.current?.focus(), []);
  return (
    <ModalScaffold title={title ?? t(date)}>
      <Calendar from={initial} min={min} max={max} onPick={close} ref={current} />
    </ModalScaffold>
  );
}
