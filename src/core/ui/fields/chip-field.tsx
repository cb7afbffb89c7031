import { Chip } from '../chips/chip.tsx';
import { FieldGroup } from './field-group.tsx';
import type { Option } from './option.ts';

interface ChipFieldProps<T> {
  label: string;
  value: T | undefined;
  onChange: (value: T | undefined) => void;
  options: readonly Option<T>[];
  hideLabel?: boolean;
  /** Pressing the selected chip again deselects it. */
  clearable?: boolean;
  required?: boolean;
  error?: string | undefined;
  testId?: string;
}

/**
 * A question with a few short answers, of which none is selected at first.
 *
 *     <ChipField
 *       {...form.field('reason')}
 *       label={t(texts.reason)}
 *       options={codeOptions(t, cancelReasons)}
 *       required
 *     />
 */
export function ChipField<T extends string>(props: ChipFieldProps<T>) {
  const { value: chosen, onChange, options, clearable = false, ...group } = props;
  return (
    <FieldGroup {...group}>
      {options.map(({ value, label, icon, testId }) => (
        <Chip
          key={value}
          label={label}
          icon={icon}
          testId={testId}
          selected={value === chosen}
          onToggle={() => onChange(clearable && value === chosen ? undefined : value)}
        />
      ))}
    </FieldGroup>
  );
}
