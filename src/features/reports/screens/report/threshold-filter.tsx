/*
 * Shows a chip for one minimum value and asks for that value in a small dialog. The chip keeps no
 * state of its own: the value comes in as a prop, and the dialog's answer goes out through
 * `onChange`. Between the two, 0 stands for no minimum, and undefined for a dialog that was left
 * without an answer.
 */
import { useText } from '#core/l10n/language.ts';
import { apply } from '#core/l10n/messages.ts';
import type { Text } from '#core/l10n/text.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import { useContainer } from '#core/providers/react.tsx';
import { Chip } from '#core/ui/chips/chip.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { QuantityField } from '#core/ui/fields/quantity-field.tsx';
import { wrongAmount, wrongQuantity } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';

interface Threshold {
  name: 'min-amount' | 'min-days';
  label: Text;
  /** Whether the threshold is an amount of money, instead of a number. */
  isMoney?: boolean;
  /**
   * Undefined while no minimum is set; the chip is then not selected and shows the label alone.
   */
  value: number | undefined;
}

interface ThresholdFilterProps extends Threshold {
  write: (value: number) => string;
  onChange: (value: number | undefined) => void;
}

/** A filter for values from a minimum on. If it is empty, everything is shown. */
export function ThresholdFilter({ write, onChange, ...threshold }: ThresholdFilterProps) {
  const t = useText();
  const container = useContainer();
  const { name, label, value } = threshold;
  async function ask() {
    const least = await showModal<number>(container, <ThresholdDialog {...threshold} />, { size: 's' });
    // An answer of 500 sets the filter to 500, an answer of 0 removes it, and undefined leaves it
    // as it was.
    if (least !== undefined) onChange(least || undefined);
  }
  return (
    <Chip
      label={value === undefined ? t(label) : `${t(label)} ≥ ${write(value)}`}
      selected={value !== undefined}
      onToggle={ask}
      testId={`report-filter-${name}`}
    />
  );
}

function ThresholdDialog({ name, label, isMoney, value }: Threshold) {
  const t = useText();
  const close = useClose<number>();
  const form = useForm(
    { least: value as TypedNumber },
    {
      // Both kinds accept 0, because saving 0 is a way to remove the filter.
      check: ({ least }) => ({
        least: isMoney ? wrongAmount(least, { mayBeZero: true }) : wrongQuantity(least, { least: 0 }),
      }),
      // A field without a number gives 0 here, as undefined would look like a dialog that was
      // closed without saving.
      save: async ({ least }) => close(numberIn(least) ?? 0),
    },
  );
  // The capital letter matters: JSX takes a lower-case name for an HTML element.
  const Field = isMoney ? AmountField : QuantityField;
  const testId = `report-filter-${name}`;
  return (
    <FormDialog
      title={t(label)}
      form={form}
      saveLabel={t(apply)}
      closesAtOnce
      testIds={{ save: `${testId}-apply` }}
    >
      <Field {...form.field('least')} label={t(label)} testId={`${testId}-field`} />
    </FormDialog>
  );
}
