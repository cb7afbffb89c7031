import { useEffect, useEffectEvent } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { ChipField } from '#core/ui/fields/chip-field.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import type { FormFields } from '#core/ui/form/form-fields.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { DeviceTitle } from '../../../components/device-title.tsx';
import type { CaseDevice } from '../../../data/detail/case-device.ts';
import { prices } from '../../case-detail/texts.ts';
import { type DeviceAnswer, priceToAnswer } from './contact-form.ts';
import * as texts from './texts.ts';

interface AnswerFieldsProps {
  device: CaseDevice;
  answer: FormFields<DeviceAnswer>;
  /** The price in the last message to the customer, if there was one. */
  told: number | undefined;
  maySetPrice: boolean;
  onAnswer: (isAccepted: boolean) => void;
  /** Whether this member may save a yes, or a no. */
  isOffered: (isAccepted: boolean) => boolean;
}

/** The customer's answer to the price of one device, and another price if one was agreed. */
export function AnswerFields({ device, answer, told, maySetPrice, isOffered, onAnswer }: AnswerFieldsProps) {
  const t = useText();
  const format = useFormats();
  const key = `decision-${device.itemIndex}`;
  const { isAccepted } = answer.values;
  const price = priceToAnswer(device);
  // A yes needs a price, which somebody else has to set.
  const isUnpriced = price === null && !maySetPrice;
  useAnswerToPrice(price, answer);
  const choices = [
    { value: 'accept', label: t(texts.accepts), testId: `${key}-accept` },
    { value: 'refuse', label: t(texts.refuses), testId: `${key}-refuse` },
  ] as const;
  return (
    <Stack>
      <DeviceTitle device={device} end={price !== null && <MoneyText amount={price} />} />
      {told !== undefined && told !== price && (
        <Note tone="danger" size="m" testId={`${key}-told`}>
          {t(texts.wasToldAnotherPrice, { price: format.money(told) })}
        </Note>
      )}
      <ChipField
        label={t(texts.decision)}
        hideLabel
        value={isAccepted === undefined ? undefined : isAccepted ? 'accept' : 'refuse'}
        onChange={(choice) => {
          answer.change({ isAccepted: choice === 'accept', heard: price });
          onAnswer(choice === 'accept');
        }}
        options={choices.filter(
          ({ value }) => isOffered(value === 'accept') && !(isUnpriced && value === 'accept'),
        )}
        error={answer.error('isAccepted')}
      />
      {isUnpriced && <Note>{t(texts.noPriceYet)}</Note>}
      {isAccepted && maySetPrice && (
        <AmountField
          {...answer.field('price')}
          label={t(price === null ? prices.agreed : texts.newAgreedPrice)}
          required={price === null}
          centimes
          plain
          testId={`${key}-price`}
        />
      )}
    </Stack>
  );
}

/** Clears the answer if another price is offered by now than the customer heard, unless another one was agreed anyway. */
function useAnswerToPrice(offered: number | null, answer: FormFields<DeviceAnswer>): void {
  const { isAccepted, heard, price } = answer.values;
  const isOutdated =
    heard !== undefined && isAccepted !== undefined && price === undefined && heard !== offered;
  const askAgain = useEffectEvent(() => answer.change({ isAccepted: undefined }));
  useEffect(() => {
    if (isOutdated) askAgain();
  }, [isOutdated]);
}
