import { mdiMinus, mdiPlus } from '@mdi/js';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import { useWatch } from '#core/providers/index.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { QuantityField } from '#core/ui/fields/quantity-field.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { type CashCount, notesAndCoins } from '../../data/sessions/notes-and-coins.ts';
import styles from './note-counter.module.css';
import { counterExplained, countOf, oneLess, oneMore } from './texts.ts';

interface NoteCounterProps {
  count: CashCount;
  onChange: (count: CashCount) => void;
}

/** How many there are of each note and coin. */
export function NoteCounter({ count, onChange }: NoteCounterProps) {
  const t = useText();
  const currency = useWatch(shopCurrencyProvider);
  return (
    <Stack gap={2}>
      <Note>{t(counterExplained)}</Note>
      {notesAndCoins[currency].map((value) => (
        <Pieces
          key={value}
          value={value}
          pieces={count[value]}
          onChange={(pieces) => onChange({ ...count, [value]: pieces })}
        />
      ))}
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
  const counted = numberIn(pieces) ?? 0;
  const button = { iconOnly: true, intent: 'neutral', variant: 'outline', size: 'xl' } as const;
  return (
    <div className={styles.pieces}>
      {face}
      <IntentButton
        {...button}
        label={t(oneLess, { value: face })}
        icon={mdiMinus}
        onPress={() => onChange(Math.max(0, counted - 1))}
        testId={`cash-less-${value}`}
      />
      <QuantityField
        label={t(countOf, { value: face })}
        hideLabel
        value={pieces}
        onChange={onChange}
        placeholder="0"
        testId={`cash-count-${value}`}
      />
      <IntentButton
        {...button}
        label={t(oneMore, { value: face })}
        icon={mdiPlus}
        onPress={() => onChange(counted + 1)}
        testId={`cash-more-${value}`}
      />
    </div>
  );
}
