import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { Sample } from '../gallery/sample.tsx';
import { QuantityField } from './quantity-field.tsx';

const quantity = text('Quantité', 'Quantity', 'الكمية');
const correction = text(
  'Quantité à ajouter ou retirer',
  'Quantity to add or remove',
  'الكمية المراد إضافتها أو سحبها',
);
const example = text('Par exemple -1 ou +2.', 'For example -1 or +2.', 'مثلًا -1 أو +2.');

export function QuantityFieldGallery() {
  const t = useText();
  const [count, setCount] = useState<TypedNumber>(12);
  const [change, setChange] = useState<TypedNumber>(-3);
  return (
    <Sample name="filled, signed, invalid">
      <QuantityField label={t(quantity)} value={count} onChange={setCount} required testId="quantity" />
      <QuantityField label={t(correction)} value={change} onChange={setChange} helper={t(example)} signed />
      <QuantityField label={t(quantity)} value="invalid" onChange={setCount} />
    </Sample>
  );
}
