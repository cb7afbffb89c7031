/*
 * Asks for the shop's currency, taxes, legal numbers, receipt conditions and bilingual receipts in
 * one form. The stored answers and the current language give the initial values, and the same two
 * are needed again to turn the input into the server's data. `useStep` holds the form and saves
 * it, while `StepPage` draws the frame and the buttons around the fields.
 */
import { textLimits } from '#core/data/text-limits.ts';
import { useLanguage, useText } from '#core/l10n/language.ts';
import { currencies } from '#core/money/currency.ts';
import { CodeField } from '#core/ui/fields/code-field.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FormSection } from '#core/ui/form/form-section.tsx';
import { checkDocuments, documentData, isCurrencyLocked, typedDocuments } from '../data/document-details.ts';
import * as texts from '../texts.ts';
import type { StepProps } from './setup-wizard.tsx';
import { StepPage } from './step-page.tsx';
import { useStep } from './use-step.ts';

export function DocumentsStep({ stored, onDone }: StepProps) {
  const t = useText();
  const language = useLanguage();
  // Taken from the stored answers, not from the input, so choosing another currency in the form
  // cannot change it. When locked, only the currency field is disabled and explains why; the rest
  // of the step can still be edited.
  const isLocked = isCurrencyLocked(stored);
  // The keys in `fields` are the server's names and the values are the form's. They let a refusal
  // of `shop.nif` appear at the field `nif`, so an entry has to follow when either name changes.
  const step = useStep(typedDocuments(stored, language), {
    step: 'currency_documents',
    check: checkDocuments,
    // Wrapped in a function because `useStep` passes only the typed values, while the conversion
    // also needs the stored answers and the language.
    data: (typed) => documentData(typed, stored, language),
    fields: {
      'tax.enabled': 'taxed',
      'shop.nif': 'nif',
      'shop.nis': 'nis',
      'shop.rc': 'rc',
      'shop.ai': 'ai',
      'documents.receipt.conditions_text': 'conditions',
      'documents.locale': 'bilingual',
    },
    onDone,
  });
  const { form } = step;
  return (
    <StepPage {...step}>
      <SelectField
        {...form.field('currency')}
        label={t(texts.currency)}
        options={currencies.map((code) => ({ value: code, label: t(texts.currencyNames[code]) }))}
        disabled={isLocked}
        helper={isLocked ? t(texts.currencyLocked) : undefined}
        testId="setup.currency"
      />
      <Switch
        {...form.box('taxed')}
        label={t(texts.taxes)}
        detail={form.values.taxed ? undefined : t(texts.taxesOff)}
      />
      <FormSection title={t(texts.legalDetails)}>
        <CodeField {...form.field('nif')} label="NIF" inputMode="numeric" />
        <CodeField {...form.field('nis')} label="NIS" inputMode="numeric" />
        <CodeField {...form.field('rc')} label="RC" />
        <CodeField {...form.field('ai')} label="AI" inputMode="numeric" />
      </FormSection>
      <TextField
        {...form.field('conditions')}
        label={t(texts.conditions)}
        helper={t(texts.conditionsHelp)}
        lines={3}
        maxLength={textLimits.shop.conditions}
      />
      <Switch {...form.box('bilingual')} label={t(texts.bilingual)} detail={t(texts.bilingualDetail)} />
    </StepPage>
  );
}
