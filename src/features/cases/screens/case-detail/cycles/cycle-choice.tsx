/*
 * Offers a select field for moving between the cycles of one repair. The choice itself is held by
 * the parent, which passes in `value` and learns of a change through `onChange`.
 */
import { mdiHistory } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import type { CaseCycle } from '../../../data/detail/case-cycles.ts';
import styles from './cycle-choice.module.css';
import * as texts from './texts.ts';

interface CycleChoiceProps {
  cycles: readonly CaseCycle[];
  /** The number of the current cycle. */
  current: number;
  /** The number of the cycle on the screen. */
  value: number;
  /**
   * Receives the number of the chosen cycle, not its id or its place in the list.
   */
  onChange: (number: number) => void;
}

/** Switches between the cycles of a repair that came back. */
export function CycleChoice({ cycles, current, value, onChange }: CycleChoiceProps) {
  const t = useText();
  const format = useFormats();
  // With a single cycle there is nothing to choose.
  if (cycles.length < 2) return null;
  // If `current` is 3, cycle 3 is labelled as the current one, while 1 and 2 get a date and the
  // history icon.
  return (
    <div className={styles.choice}>
      <SelectField
        label={t(texts.cycle)}
        value={value}
        onChange={onChange}
        options={cycles.map(({ number, openedAt, closedAt }) => ({
          value: number,
          testId: `case-cycle-${number}`,
          ...(number === current
            ? { label: t(texts.currentCycle, { number }) }
            : {
                label: t(texts.pastCycle, { number, date: format.date(closedAt ?? openedAt) }),
                icon: mdiHistory,
              }),
        }))}
        testId="case-cycle-switcher"
      />
    </div>
  );
}
