/*
 * Lets somebody count a drawer piece by piece, with a row for each value that `notesAndCoins`
 * lists for the shop's currency. It keeps no state: a change in one row is merged into a copy of
 * the whole count and handed to the owner, who works out the sum and passes the new count back.
 */
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import { useWatch } from '#core/providers/react.tsx';
import { QuantityField } from '#core/ui/fields/quantity-field.tsx';
import { Stepper } from '#core/ui/fields/stepper.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { type CashCount, notesAndCoins } from '../../data/sessions/notes-and-coins.ts';
import styles from './note-counter.module.css';
import { counterExplained, countOf, oneLess, oneMore } from './texts.ts';

interface NoteCounterProps {
  /**
   * Keyed by the value of the note or coin. A value without an entry shows an empty field.
   */
  count: CashCount;
  onChange: (count: CashCount) => void;
}

/** A field for each note and coin. */
export function NoteCounter({ count, onChange }: NoteCounterProps) {
  const t = useText();
  const currency = useWatch(shopCurrencyProvider);
  return (
    <Stack gap={2}>
      <Note>{t(counterExplained)}</Note>
      <div className={styles.values}>
        {notesAndCoins[currency].map((value) => (
          <Pieces
            key={value}
            value={value}
            pieces={count[value]}
            onChange={(pieces) => onChange({ ...count, [value]: pieces })}
          />
        ))}
      </div>
    </Stack>
  );
}

interface PiecesProps {
  value: number;
  pieces: TypedNumber;
  onChange: (pieces: TypedNumber) => void;
}

function Pieces({ value, pieces, onChange }: PiecesProps) {
  const t = useText();
  const face = isolate(useFormats().money(value));
  // An empty row counts from 0, so the first press on the plus button gives 1.
  const counted = numberIn(pieces) ?? 0;
  return (
    <div className={styles.pieces}>
      {face}
      <Stepper
        isTyped
        less={{
          label: t(oneLess, { value: face }),
          // Stops at 0, as a drawer cannot hold a negative number of pieces. Pressing it in an
          // empty row enters 0.
          onPress: () => onChange(Math.max(0, counted - 1)),
          testId: `cash-less-${value}`,
        }}
        more={{
          label: t(oneMore, { value: face }),
          onPress: () => onChange(counted + 1),
          testId: `cash-more-${value}`,
        }}
      >
        <QuantityField
          label={t(countOf, { value: face })}
          hideLabel
          value={pieces}
          onChange={onChange}
          placeholder="0"
          testId={`cash-count-${value}`}
        />
      </Stepper>
    </div>
  );
}
