import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { amount as amountLabel } from '#core/l10n/words.ts';
import type { Discount } from '#core/money/discount.ts';
import { percentOf } from '#core/money/percent.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import type { Container } from '#core/providers/index.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { PercentField } from '#core/ui/fields/percent-field.tsx';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { missing, wrongAmount } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import * as texts from './texts.ts';

interface Offer {
  readonly discount: Discount;
  /** What the sale comes to without it. */
  readonly subtotal: number;
  /** The most that the member may take off, in basis points. */
  readonly highest: number;
}

/** Asks what is taken off the whole sale: an amount, or a part of it. */
export function askForDiscount(container: Container, offer: Offer): Promise<Discount | undefined> {
  return showModal<Discount>(container, <DiscountDialog {...offer} />, { size: 's' });
}

const noDiscount: Discount = { discountAmount: 0, discountPercentBp: null };

function DiscountDialog({ discount, subtotal, highest }: Offer) {
  const t = useText();
  const format = useFormats();
  const close = useClose<Discount>();
  const { discountAmount, discountPercentBp } = discount;
  const given = discountPercentBp ?? discountAmount;
  const form = useForm(
    {
      isPercent: discountPercentBp !== null,
      // Hundredths of either: who has typed 10 and meant per cent only has to say so.
      value: (given > 0 ? given : undefined) as TypedNumber,
    },
    {
      check: ({ isPercent, value }) => ({
        value:
          missing(value) ??
          (isPercent ? wrongPercent(value) : wrongAmount(value, { mayBeZero: true, most: subtotal })) ??
          (Number(value) > percentOf(isPercent ? 10_000 : subtotal, highest)
            ? { text: texts.discountTooHigh, values: { most: format.percent(highest) } }
            : undefined),
      }),
      save: async ({ isPercent, value }): Promise<Discount> =>
        isPercent
          ? { discountAmount: 0, discountPercentBp: Number(value) }
          : { discountAmount: Number(value), discountPercentBp: null },
      done: close,
    },
  );
  const { isPercent } = form.values;
  const ValueField = isPercent ? PercentField : AmountField;
  return (
    <FormDialog
      title={t(texts.saleDiscount)}
      form={form}
      closesAtOnce
      actions={
        given > 0 && (
          <IntentButton
            label={t(texts.removeDiscount)}
            intent="danger"
            variant="subtle"
            onPress={() => close(noDiscount)}
            testId="pos-discount-remove"
          />
        )
      }
      testIds={{ save: 'pos-discount-save' }}
    >
      <SegmentedChoice
        {...form.field('isPercent')}
        label={t(texts.saleDiscount)}
        options={[
          { value: false, label: t(amountLabel) },
          { value: true, label: t(texts.percentage), testId: 'pos-discount-percent' },
        ]}
        stretch
      />
      <ValueField
        key={String(isPercent)}
        {...form.field('value')}
        label={t(isPercent ? texts.percentage : amountLabel)}
        required
        autoFocus
        testId="pos-discount-value"
      />
    </FormDialog>
  );
}

function wrongPercent(basisPoints: TypedNumber) {
  const isRight = typeof basisPoints === 'number' && basisPoints <= 10_000;
  return isRight ? undefined : texts.percentOutOfRange;
}
