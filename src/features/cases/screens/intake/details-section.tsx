/*
 * Lays out the fields for the terms of a repair, all bound to one form object that the caller
 * owns. Entries leave through the handlers of form.field and form.box or through form.change, and
 * come back as form.values on the next render. The technicians, the currency and the consent rule
 * are watched from providers. One part depends on another field: the payment method appears once
 * the typed deposit parses to a number other than zero.
 */
import { mdiFlag } from '@mdi/js';
import { type CasePriority, casePriorities } from '#core/codes/cases.ts';
import { counterMethods } from '#core/codes/payments.ts';
import { useLanguage, useText } from '#core/l10n/language.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import { useWatch } from '#core/providers/react.tsx';
import { techniciansProvider } from '#core/shop/technicians.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { currencyBeside } from '#core/ui/fields/amount-field.tsx';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { namedOptions } from '#core/ui/fields/option.ts';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ClosedRegister } from '#features/cash-register/index.ts';
import { PromisedDate } from '../../components/promised-date.tsx';
import { parseIntakeAmount } from '../../data/intake/intake-amount.ts';
import type { IntakeFormState } from '../../data/intake/intake-form-state.ts';
import { columnTitles } from '../../texts.ts';
import { consentRequiredSetting } from './check-intake.ts';
import styles from './details-section.module.css';
import * as texts from './texts.ts';

/** What is agreed for the whole repair: date, priority, estimate and deposit. */
export function DetailsSection({ form }: { form: FormOf<IntakeFormState> }) {
  const t = useText();
  // The check in intake-state.ts reads the same setting, so the mark on the checkbox and the rule
  // for saving agree.
  const consentRequired = useWatch(consentRequiredSetting);
  const { technicianId } = form.values;
  // Without data the list is empty, and the select still offers its unassigned option.
  const technicians = useWatch(techniciansProvider).data ?? [];
  // The form can hold an id that is not in the list, for instance while the list is still empty.
  // The select then shows unassigned, but only the shown value is replaced:
  // form.values.technicianId keeps the id until somebody picks again.
  const isKnown = technicians.some(({ id }) => id === technicianId);
  return (
    <Stack gap={4}>
      <div className={styles.amounts}>
        <Amount {...form.field('estimatedPrice')} label={t(texts.estimatedPrice)} testId="intake-estimated" />
        <Amount {...form.field('deposit')} label={t(texts.deposit)} testId="intake-deposit" />
      </div>
      <DepositMethod form={form} />
      <PromisedDate
        value={form.values.promisedAt}
        onChange={(promisedAt) => form.change({ promisedAt })}
        isPast={form.error('promisedAt') !== undefined}
        keyPrefix="intake"
      />
      <div className={styles.workshop}>
        <SelectField
          {...form.field('technicianId')}
          label={t(columnTitles.technician)}
          value={isKnown ? technicianId : null}
          options={[{ value: null, label: t(texts.unassigned) }, ...namedOptions(technicians)]}
          testId="intake-technician"
        />
        <FieldGroup label={t(texts.priority)}>
          <SegmentedChoice<CasePriority>
            {...form.field('priority')}
            label={t(texts.priority)}
            options={casePriorities.all.map((priority) => ({
              value: priority,
              label: t(casePriorities.labels[priority]),
              ...(priority === 'urgent' && { icon: mdiFlag }),
            }))}
            testId="intake-priority"
          />
        </FieldGroup>
      </div>
      <TextField {...form.field('notes')} label={t(texts.notes)} lines={2} testId="intake-notes" />
      <Checkbox
        {...form.box('consent')}
        label={t(texts.consent)}
        required={consentRequired}
        testId="intake-consent"
      />
    </Stack>
  );
}

interface AmountProps {
  label: string;
  /** The typed text, not the number, so that a draft also restores what is not a valid amount. */
  value: string;
  /**
   * Takes text as well. Parsing is left to those who read the form, such as DepositMethod.
   */
  onChange: (value: string) => void;
  error: string | undefined;
  testId: string;
}

/**
 * Spreads the field first, so that the currency props and the fixed ones after them win over a
 * prop of the same name. The direction is fixed to left-to-right because an amount reads that way
 * in a right-to-left language too.
 */
function Amount(field: AmountProps) {
  const language = useLanguage();
  const currency = useWatch(shopCurrencyProvider);
  return (
    <TextField {...field} {...currencyBeside({ currency, language })} inputMode="decimal" dir="ltr" figures />
  );
}

/** How the deposit is paid. Shown once there is a deposit. */
function DepositMethod({ form }: { form: FormOf<IntakeFormState> }) {
  const t = useText();
  const { depositMethod } = form.values;
  const deposit = parseIntakeAmount(form.values.deposit);
  // Text that is no valid amount and an amount of zero both ask for no method. Hiding the chips
  // does not clear depositMethod: if the deposit is emptied and typed again, the method chosen
  // before is still selected.
  if (typeof deposit !== 'number' || deposit === 0) return null;
  // Pressing a chip sets its method and never unsets it, so a second press on the selected chip
  // changes nothing.
  return (
    <>
      <FieldGroup label={t(texts.depositMethod)} required error={form.error('depositMethod')}>
        {counterMethods.map((method) => (
          <Chip
            key={method}
            label={t(texts.depositMethods[method])}
            selected={method === depositMethod}
            onToggle={() => form.change({ depositMethod: method })}
            testId={`intake-deposit-${method}`}
          />
        ))}
      </FieldGroup>
      {depositMethod === 'cash' && <ClosedRegister />}
    </>
  );
}
