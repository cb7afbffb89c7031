import { useText } from '#core/l10n/language.ts';
import { apply } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { amount as amountLabel, reason as reasonLabel } from '#core/l10n/words.ts';
import type { Discount } from '#core/money/discount.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import type { Container } from '#core/providers/index.ts';
import { IntentButton } from '../actions/intent-button.tsx';
import { AmountField } from '../fields/amount-field.tsx';
import { PercentField } from '../fields/percent-field.tsx';
import { SegmentedChoice } from '../fields/segmented-choice.tsx';
import { TextField } from '../fields/text-field.tsx';
import { missing, tooHighDiscount, wrongAmount } from '../form/checks.ts';
import { FormDialog } from '../form/form-dialog.tsx';
import type { ProblemText } from '../form/form-problems.ts';
import { useForm } from '../form/use-form.ts';
import { useClose } from './modal-scope.ts';
import { showModal } from './show-modal.ts';

const removeDiscount = text('Supprimer la remise', 'Remove the discount', 'حذف الخصم');
const percentage = text('Pourcentage', 'Percentage', 'النسبة');
const percentOutOfRange = text(
  'Saisissez un pourcentage entre 0 et 100.',
  'Enter a percentage between 0 and 100.',
  'أدخل نسبة مئوية بين 0 و100.',
);

interface ExplainedDiscount extends Discount {
  /** Empty if no reason was asked for. */
  readonly discountReason: string;
}

interface DiscountQuestion {
  /** The record that gets the discount. */
  of: string;
  title: string;
  /** The present discount. */
  discount: Discount & { readonly discountReason?: string };
  /** The price before the discount. */
  price: number;
  /** The highest discount that the member may give, in basis points. */
  highest?: number;
  /** Makes the dialog ask for a reason too, and returns what is wrong with it. */
  checkReason?: (reason: string) => ProblemText | ReturnType<typeof text> | undefined;
  testIds: { value: string; percent: string; reason?: string; remove: string; save: string };
}

/**
 * Asks for a discount on a price, as an amount or a percentage.
 *
 *     const discount = await askDiscount(container, { of: cart.id, title: t(saleDiscount), discount: cart.discount, price: subtotal, … });
 *     if (discount) changeCart(container, setDiscount, discount);
 */
export function askDiscount(
  container: Container,
  question: DiscountQuestion,
): Promise<ExplainedDiscount | undefined> {
  return showModal<ExplainedDiscount>(container, <DiscountDialog {...question} />, { size: 's' });
}

const noDiscount: ExplainedDiscount = { discountAmount: 0, discountPercentBp: null, discountReason: '' };

function DiscountDialog(question: DiscountQuestion) {
  const { of, title, discount, price, highest = 10_000, checkReason, testIds } = question;
  const t = useText();
  const close = useClose<ExplainedDiscount>();
  const { discountAmount, discountPercentBp, discountReason = '' } = discount;
  const given = discountPercentBp ?? discountAmount;
  const form = useForm(
    {
      isPercent: discountPercentBp !== null,
      // Amounts and percentages are both in hundredths, so the typed number stays the same when the user switches between
      // them.
      value: (given > 0 ? given : undefined) as TypedNumber,
      reason: discountReason,
    },
    {
      of: `discount ${of}`,
      check: ({ isPercent, value, reason }) => ({
        value:
          missing(value) ??
          (isPercent ? wrongPercent(value) : wrongAmount(value, { mayBeZero: true, most: price })) ??
          tooHighDiscount(Number(value), { price: isPercent ? 10_000 : price, highest }),
        reason: checkReason?.(reason),
      }),
      save: async ({ isPercent, value, reason }): Promise<ExplainedDiscount> => ({
        discountAmount: isPercent ? 0 : Number(value),
        discountPercentBp: isPercent ? Number(value) : null,
        discountReason: reason.trim(),
      }),
      done: close,
    },
  );
  const { isPercent } = form.values;
  const ValueField = isPercent ? PercentField : AmountField;
  return (
    <FormDialog
      title={title}
      form={form}
      saveLabel={t(apply)}
      closesAtOnce
      actions={
        given > 0 && (
          <IntentButton
            label={t(removeDiscount)}
            intent="danger"
            variant="subtle"
            onPress={() => close(noDiscount)}
            testId={testIds.remove}
          />
        )
      }
      testIds={{ save: testIds.save }}
    >
      <SegmentedChoice
        {...form.field('isPercent')}
        label={title}
        options={[
          { value: false, label: t(amountLabel) },
          { value: true, label: t(percentage), testId: testIds.percent },
        ]}
        stretch
      />
      <ValueField
        key={String(isPercent)}
        {...form.field('value')}
        label={t(isPercent ? percentage : amountLabel)}
        required
        autoFocus
        testId={testIds.value}
      />
      {checkReason && (
        <TextField {...form.field('reason')} label={t(reasonLabel)} required testId={testIds.reason} />
      )}
    </FormDialog>
  );
}

function wrongPercent(basisPoints: TypedNumber) {
  const isRight = typeof basisPoints === 'number' && basisPoints <= 10_000;
  return isRight ? undefined : percentOutOfRange;
}
