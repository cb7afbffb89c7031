/*
 * Edits two values of the quote that hold beyond a single line: its last valid day and the price
 * tier. Both fields are bound to the form by name, and the tier chosen here is what `QuoteForm`
 * hands to the counter lines. The rules decide which tiers can be chosen.
 */
import { priceTierLetters, priceTiers } from '#core/codes/sales.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { DateField } from '#core/ui/fields/date-field.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { FormSection } from '#core/ui/form/form-section.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import type { QuoteDraft } from '../../data/draft/quote-draft.ts';
import { quoteRulesProvider } from '../../data/quote-rules.ts';
import { validUntil } from '../../texts.ts';
import * as texts from './texts.ts';

/** The last day on which the quote is valid, and the price tier for parts that are added from now on. */
export function TermsFields({ form }: { form: FormOf<QuoteDraft> }) {
  const t = useText();
  // `today` is the earliest valid day only for a quote without an issue date. One issued on the
  // 3rd and edited on the 10th may still be valid until the 5th.
  const { permissions, today } = useWatch(quoteRulesProvider);
  // Without this permission the retail tier remains available and the others are shown disabled,
  // so a tier already set on the quote stays visible.
  const mayUseTiers = permissions.has('sales.use_price_tiers');
  // A phone shows the short letters of the tiers instead of their full labels.
  const hasRoom = useFormFactor() !== 'phone';
  return (
    <FormSection>
      <DateField
        {...form.field('validUntil')}
        label={t(validUntil)}
        min={form.values.issuedOn ?? today}
        testId="quote-valid-until"
      />
      <FieldGroup label={t(texts.priceTier)}>
        <SegmentedChoice
          {...form.field('priceTier')}
          label={t(texts.priceTier)}
          options={priceTiers.all.map((value) => ({
            value,
            label: hasRoom ? t(priceTiers.labels[value]) : priceTierLetters[value],
            disabled: value !== 'retail' && !mayUseTiers,
            testId: `quote-tier-${value}`,
          }))}
          stretch
          testId="quote-tier"
        />
      </FieldGroup>
    </FormSection>
  );
}
