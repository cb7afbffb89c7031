import { mdiFlag } from '@mdi/js';
import { type CasePriority, casePriorities } from '#core/codes/cases.ts';
import { useLanguage, useText } from '#core/l10n/language.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import { useWatch } from '#core/providers/index.ts';
import { techniciansProvider } from '#core/shop/technicians.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { currencyBeside } from '#core/ui/fields/amount-field.tsx';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { namedOptions } from '#core/ui/fields/option.ts';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ClosedRegister } from '#features/cash-register/index.ts';
import { PromisedDate } from '../../components/promised-date.tsx';
import { LONGEST_NOTES, parseIntakeAmount } from '../../data/intake/validate-intake.ts';
import { columnTitles } from '../../texts.ts';
import styles from './details-section.module.css';
import * as texts from './texts.ts';
import type { Intake } from './use-intake.ts';

/** What the shop and the customer agree on for the whole repair. */
export function DetailsSection({ intake: { form, errors, update, consentRequired } }: { intake: Intake }) {
  const t = useText();
  const technicians = useWatch(techniciansProvider).data ?? [];
  const isKnown = technicians.some(({ id }) => id === form.technicianId);
  return (
    <Stack gap={4}>
      <div className={styles.amounts}>
        <Amount
          label={t(texts.estimatedPrice)}
          value={form.estimatedPrice}
          onChange={(estimatedPrice) => update({ estimatedPrice })}
          isInvalid={errors.has('estimated_price')}
          testId="intake-estimated"
        />
        <Amount
          label={t(texts.deposit)}
          value={form.deposit}
          onChange={(deposit) => update({ deposit })}
          isInvalid={errors.has('deposit')}
          testId="intake-deposit"
        />
      </div>
      <DepositMethod intake={{ form, errors, update }} />
      <PromisedDate
        value={form.promisedAt}
        onChange={(promisedAt) => update({ promisedAt })}
        isPast={errors.has('promised_at')}
        keyPrefix="intake"
      />
      <div className={styles.workshop}>
        <SelectField
          label={t(columnTitles.technician)}
          value={isKnown ? form.technicianId : null}
          onChange={(technicianId) => update({ technicianId })}
          options={[{ value: null, label: t(texts.unassigned) }, ...namedOptions(technicians)]}
          testId="intake-technician"
        />
        <FieldGroup label={t(texts.priority)}>
          <SegmentedChoice<CasePriority>
            label={t(texts.priority)}
            value={form.priority}
            onChange={(priority) => update({ priority })}
            options={casePriorities.all.map((priority) => ({
              value: priority,
              label: t(casePriorities.labels[priority]),
              ...(priority === 'urgent' && { icon: mdiFlag }),
            }))}
            testId="intake-priority"
          />
        </FieldGroup>
      </div>
      <TextField
        label={t(texts.notes)}
        value={form.notes}
        onChange={(notes) => update({ notes })}
        lines={2}
        error={errors.has('intake_notes') ? t(texts.tooManyCharacters, { count: LONGEST_NOTES }) : undefined}
        testId="intake-notes"
      />
      <Checkbox
        label={t(texts.consent)}
        checked={form.consent}
        onChange={(consent) => update({ consent })}
        required={consentRequired}
        error={errors.has('consent') ? t(texts.consentMissing) : undefined}
        testId="intake-consent"
      />
    </Stack>
  );
}

interface AmountProps {
  label: string;
  /** As it is typed, so that a draft brings it back whatever it is. */
  value: string;
  onChange: (value: string) => void;
  isInvalid: boolean;
  testId: string;
}

function Amount({ isInvalid, ...field }: AmountProps) {
  const t = useText();
  const language = useLanguage();
  const currency = useWatch(shopCurrencyProvider);
  const error = parseIntakeAmount(field.value) === 0 ? texts.notAboveZero : texts.invalidAmount;
  return (
    <TextField
      {...field}
      {...currencyBeside({ currency, language })}
      inputMode="decimal"
      dir="ltr"
      figures
      error={isInvalid ? t(error) : undefined}
    />
  );
}

/** How the deposit is paid, once there is one. */
function DepositMethod({
  intake: { form, errors, update },
}: {
  intake: Pick<Intake, 'form' | 'errors' | 'update'>;
}) {
  const t = useText();
  const deposit = parseIntakeAmount(form.deposit);
  if (typeof deposit !== 'number' || deposit === 0) return null;
  return (
    <>
      <FieldGroup
        label={t(texts.depositMethod)}
        required
        error={errors.has('deposit_unavailable') ? t(texts.depositUnavailable) : undefined}
      >
        {texts.depositMethods.map(([method, label]) => (
          <Chip
            key={method}
            label={t(label)}
            selected={method === form.depositMethod}
            onToggle={() => update({ depositMethod: method })}
            testId={`intake-deposit-${method}`}
          />
        ))}
      </FieldGroup>
      {form.depositMethod === 'cash' && <ClosedRegister />}
    </>
  );
}
