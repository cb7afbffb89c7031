/*
 * Shows the amount field in its various conditions and with other currencies. The fields are
 * controlled by two states, so several change together when one is edited.
 */
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { Sample } from '../gallery/sample.tsx';
import { AmountField } from './amount-field.tsx';
import { fieldRequired } from './field-errors.ts';

const price = text('Prix de vente', 'Sell price', 'سعر البيع');
const wholeDinars = text('Montant en dinars entiers.', 'Whole dinars only.', 'المبلغ بالدينار دون كسور.');

export function AmountFieldGallery() {
  const t = useText();
  // In centimes, so 1,250,000 stands for 12,500.00. The euro and dollar samples get the same
  // number: the currency changes how it is written, and nothing is converted.
  const [amount, setAmount] = useState<TypedNumber>(1_250_000);
  // Starts empty. The invalid sample also reports to this state but its own value stays
  // `undefined`, so an amount entered there turns up in the second field.
  const [nothing, setNothing] = useState<TypedNumber>();
  return (
    <>
      <Sample name="filled, empty, invalid, disabled">
        <AmountField label={t(price)} value={amount} onChange={setAmount} testId="amount" />
        <AmountField
          label={t(price)}
          value={nothing}
          onChange={setNothing}
          helper={t(wholeDinars)}
          required
        />
        <AmountField label={t(price)} value={undefined} onChange={setNothing} error={t(fieldRequired)} />
        <AmountField label={t(price)} value={amount} onChange={setAmount} disabled />
      </Sample>
      <Sample name="euros, dollars">
        <AmountField label={t(price)} value={amount} onChange={setAmount} currency="EUR" />
        <AmountField label={t(price)} value={amount} onChange={setAmount} currency="USD" />
      </Sample>
    </>
  );
}
