/*
 * Shows the phone field filled and empty. Both samples write to the same state, but the second has
 * a fixed empty value, so a number typed there appears in the first.
 */
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Sample } from '../gallery/sample.tsx';
import { PhoneField } from './phone-field.tsx';

const phone = text('Téléphone', 'Phone', 'الهاتف');

export function PhoneFieldGallery() {
  const t = useText();
  const [number, setNumber] = useState('0555 12 34 56');
  return (
    <Sample name="filled, empty">
      <PhoneField label={t(phone)} value={number} onChange={setNumber} testId="phone" />
      <PhoneField label={t(phone)} value="" onChange={setNumber} required />
    </Sample>
  );
}
