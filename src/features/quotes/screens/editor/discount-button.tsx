/*
 * Offers a discount on a device or on a whole quote, through a dialog. The current discount, any
 * error and the way to store a new one all come from the discount field of the form that is passed
 * in. What is shown depends on two things: whether the member may give discounts, and whether
 * there is one already.
 */
import { mdiSaleOutline } from '@mdi/js';
import { currentPermissionsProvider, highestDiscountProvider } from '#core/auth/session.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { inOwnDirection, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { wrongReason } from '#core/ui/form/checks.ts';
import type { FormFields } from '#core/ui/form/form-fields.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { askDiscount } from '#core/ui/modal/ask-discount.tsx';
import { hasDiscount, type QuoteDiscount } from '../../data/draft/quote-draft.ts';

interface DiscountButtonProps {
  /** The form of the device or of the whole quote that gets the discount. */
  of: FormFields<{ readonly id: string; readonly discount: QuoteDiscount }>;
  label: Text;
  /** The label once there is a discount. */
  editLabel: Text;
  /**
   * The heading of the dialog, not of the button.
   */
  title: string;
  /** The price before the discount. */
  price: number;
  testId: string;
}

/** Adds or changes a discount. Members who may not give discounts still see an existing one. */
export function DiscountButton({ of, label, editLabel, title, price, testId }: DiscountButtonProps) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  // Watched, so the button follows when the member's permissions change.
  const mayDiscount = useWatch(currentPermissionsProvider).has('discounts.apply');
  const { value: discount, onChange, error } = of.field('discount');
  const { discountAmount, discountPercentBp, discountReason } = discount;
  const isGiven = hasDiscount(discount);
  // An error keeps the component on the page even for members without the permission. Otherwise
  // the form could be refused with no message to be seen.
  if (!mayDiscount && !isGiven && !error) return null;

  // The dialog works on the discount as it was when the button was pressed, and the form changes
  // only after it has returned. The limit is read at that moment too, since nothing on the page
  // shows it.
  async function ask() {
    const given = await askDiscount(container, {
      of: of.values.id,
      title,
      discount,
      price,
      highest: container.read(highestDiscountProvider),
      // Reasons are checked inside the dialog against the limit for brief texts, before they reach
      // the form.
      checkReason: (reason) => wrongReason(reason, textLimits.briefReason),
      testIds: {
        value: 'quote-discount-value',
        percent: 'quote-discount-percent',
        reason: 'quote-discount-reason',
        remove: 'quote-discount-remove',
        save: 'quote-discount-apply',
      },
    });
    // The result replaces the whole discount, so amount, percentage and reason stay in step.
    // Without a result the field is left as it was.
    if (given) onChange(given);
  }

  // A discount is either a fixed amount or a percentage, and null in discountPercentBp marks the
  // fixed amount. The note shows it in the way it was given, followed by its reason.
  const taken = discountPercentBp === null ? format.money(discountAmount) : format.percent(discountPercentBp);
  return (
    <FieldGroup label={t(label)} hideLabel error={error}>
      {(mayDiscount || isGiven) && (
        <IntentButton
          label={t(isGiven ? editLabel : label)}
          icon={mdiSaleOutline}
          variant="outline"
          size="m"
          onPress={mayDiscount ? ask : undefined}
          testId={testId}
        />
      )}
      {isGiven && <Note>{joinFacts([taken, inOwnDirection(discountReason)])}</Note>}
    </FieldGroup>
  );
}
