/*
 * Lays out the page on which a quote is written, used for new and stored quotes alike. The caller
 * supplies the form and the price terms; this component holds no state and writes changes back
 * through `form`. On each render the totals are worked out from the current values, then shared by
 * the status row, the amounts column, the devices and the discount button, so these cannot drift
 * apart. Saving and validation belong to the hook that made the form.
 */
import { mdiContentSaveOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import type { PriceSettings } from '#core/shop/price-settings.ts';
import { viewerProvider } from '#core/shop/viewer.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { FormPage } from '#core/ui/form/form-page.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Beside } from '#core/ui/layout/beside.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { QuoteAmounts } from '../../components/quote-amounts.tsx';
import { draftTotals } from '../../data/draft/draft-totals.ts';
import type { QuoteDraft } from '../../data/draft/quote-draft.ts';
import { counterItems } from '../../data/read/quoted-devices.ts';
import { internalNote, printedNote } from '../../texts.ts';
import { CustomerFields } from './customer-fields.tsx';
import { DevicesFields } from './devices-fields.tsx';
import { DiscountButton } from './discount-button.tsx';
import { LinesFields } from './lines-fields.tsx';
import { TermsFields } from './terms-fields.tsx';
import * as texts from './texts.ts';

interface QuoteFormProps {
  title: string;
  /**
   * The component does not know whether saving creates or changes a quote. That was settled in
   * `useNewQuote` or `useCorrection`, and both return this same type.
   */
  form: FormOf<QuoteDraft>;
  /** How the total is worked out. */
  terms: PriceSettings;
  /**
   * The result is ignored, which lets both an async handler, as for a new quote, and a plain one,
   * as for a correction, be passed.
   */
  onCancel?: () => unknown;
}

/** The form of a quote, with its total always in view. */
export function QuoteForm({ title, form, terms, onCancel }: QuoteFormProps) {
  const t = useText();
  // Costs stay hidden while the viewer is not known. When this is false, `QuoteAmounts` receives
  // undefined for `inside`, so the figures behind the total never reach it.
  const seesCosts = useWatch(viewerProvider)?.seesCosts ?? false;
  // Calculated from the unsaved values, so typing a quantity or a discount moves the total before
  // anything is stored.
  const totals = draftTotals(form.values, terms);
  // Both belong to the quote, not to the shop's present settings. The tier goes to the counter
  // lines, where it applies to the next line added; changing it in `TermsFields` does not by
  // itself touch lines already there.
  const { currency, priceTier } = form.values;
  // The status row and the amounts column show this one figure. The discount button gets the
  // subtotal instead, the amount before the quote's own discount.
  const { total } = totals;
  return (
    <FormPage
      name="quote"
      title={title}
      form={form}
      columns={2}
      maxWidth={1320}
      onCancel={onCancel}
      saveLabel={t(texts.saveQuote)}
      saveIcon={mdiContentSaveOutline}
      status={
        <Row>
          {t(texts.total)}
          <strong data-testid="quote-footer-total">
            <MoneyText amount={total} currency={currency} />
          </strong>
        </Row>
      }
      testIds={{ save: 'quote-save', cancel: 'quote-editor-cancel' }}
    >
      <Beside
        inSight
        side={
          <div data-testid="quote-totals-column">
            <QuoteAmounts
              currency={currency}
              subtotal={totals.subtotal}
              discount={totals.discount}
              taxes={totals.taxLines}
              rounding={totals.roundingAdjustment}
              total={total}
              inside={seesCosts ? totals : undefined}
            />
          </div>
        }
      >
        <Stack gap={4}>
          <CustomerFields form={form} />
          <TermsFields form={form} />
          <DevicesFields form={form} totals={totals} />
          <Section title={t(counterItems)}>
            <Stack>
              <Note>{t(texts.whatCounterItemsAre)}</Note>
              <LinesFields
                lines={form.lines('counterLines')}
                onAdd={(line) => form.addLine('counterLines', line)}
                priceTier={priceTier}
                keyPrefix="quote-counter"
              />
            </Stack>
          </Section>
          <Section>
            <Stack gap={4}>
              <DiscountButton
                of={form}
                label={texts.quoteDiscount}
                editLabel={texts.editQuoteDiscount}
                title={t(texts.quoteDiscount)}
                price={totals.subtotal}
                testId="quote-discount"
              />
              <TextField {...form.field('note')} label={t(printedNote)} lines={3} testId="quote-note" />
              <TextField
                {...form.field('internalNote')}
                label={t(internalNote)}
                lines={2}
                testId="quote-internal-note"
              />
            </Stack>
          </Section>
        </Stack>
      </Beside>
    </FormPage>
  );
}
