import { useState } from 'react';
import type { TypedNumber } from '#core/money/typed-number.ts';

interface Notation {
  read: (text: string) => TypedNumber;
  write: (value: number) => string;
}

interface NumberInput extends Notation {
  value: TypedNumber;
  onChange: (value: TypedNumber) => void;
}

/** The text of a number field: as typed, and properly formatted after the field is left. */
export function useTypedNumber({ value, onChange, read, write }: NumberInput) {
  const [typed, setTyped] = useState<{ text: string; value: TypedNumber; before: TypedNumber }>();
  // A different value came from outside, so it replaces the text.
  const current = typed?.value === value ? typed : undefined;
  return {
    text: current?.text ?? (typeof value === 'number' ? write(value) : ''),
    invalid: (current ? current.value : value) === 'invalid',
    type(text: string) {
      const before = current ? current.before : value;
      const next = readChanged(text, before, { read, write });
      setTyped({ text, value: next, before });
      onChange(next);
    },
    leave() {
      if (typeof current?.value === 'number') setTyped(undefined);
    },
  };
}

/** If the text is changed back, the number is the original one again, including decimals that the field does not show. */
export function readChanged(text: string, before: TypedNumber, { read, write }: Notation): TypedNumber {
  return typeof before === 'number' && text === write(before) ? before : read(text);
}
