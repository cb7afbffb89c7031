/*
 * Shows the number fields and the stepper with local state. The quantity and percentage fields
 * exchange `TypedNumber` values, which are either a number or a marker such as `invalid`, so the
 * state has to accept both. Samples with a fixed `"invalid"` keep that value whatever is typed,
 * and pass their changes to the state of a neighbouring sample.
 */
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { add, remove } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { Sample } from '../gallery/sample.tsx';
import { PercentField } from './percent-field.tsx';
import { QuantityField } from './quantity-field.tsx';
import { Stepper } from './stepper.tsx';

const quantity = text('Quantité', 'Quantity', 'الكمية');
const correction = text(
  'Quantité à ajouter ou retirer',
  'Quantity to add or remove',
  'الكمية المراد إضافتها أو سحبها',
);
const margin = text('Marge', 'Margin', 'الهامش');
const example = text('Par exemple -1 ou +2.', 'For example -1 or +2.', 'مثلًا -1 أو +2.');

export function QuantityFieldGallery() {
  const t = useText();
  const [count, setCount] = useState<TypedNumber>(12);
  // Negative, to show a value that needs the `signed` field: its text can carry a minus or plus
  // sign.
  const [change, setChange] = useState<TypedNumber>(-3);
  return (
    <Sample name="filled, signed, invalid">
      <QuantityField label={t(quantity)} value={count} onChange={setCount} required testId="quantity" />
      <QuantityField label={t(correction)} value={change} onChange={setChange} helper={t(example)} signed />
      <QuantityField label={t(quantity)} value="invalid" onChange={setCount} />
    </Sample>
  );
}

export function PercentFieldGallery() {
  const t = useText();
  // In basis points: 2550 / 100 is 25.5, and as 2550 is no multiple of 100 the field writes two
  // decimals, `25.50`.
  const [basisPoints, setBasisPoints] = useState<TypedNumber>(2550);
  return (
    <Sample name="a percentage, and one that is none">
      <PercentField label={t(margin)} value={basisPoints} onChange={setBasisPoints} required />
      <PercentField label={t(margin)} value="invalid" onChange={setBasisPoints} />
    </Sample>
  );
}

export function StepperGallery() {
  const t = useText();
  // A plain number, as it is changed only by the buttons, whereas `typed` must also hold
  // unreadable input.
  const [count, setCount] = useState(1);
  const [typed, setTyped] = useState<TypedNumber>(24);
  // At 0 the spread adds nothing, so `less` has a label but no `onPress`. From 1 a press gives 0,
  // and the count never goes below that.
  const less = { label: t(remove), ...(count > 0 && { onPress: () => setCount(count - 1) }) };
  // Has no upper limit, so `onPress` is always present.
  const more = { label: t(add), onPress: () => setCount(count + 1) };
  return (
    <Sample name="up and down by one, shown and typed">
      <Stepper less={less} more={more}>
        {count}
      </Stepper>
      <Stepper less={less} more={more}>
        <QuantityField label={t(quantity)} hideLabel value={typed} onChange={setTyped} />
      </Stepper>
    </Sample>
  );
}
