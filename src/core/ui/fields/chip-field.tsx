import { Chip } from '../chips/chip.tsx';
import { FieldGroup } from './field-group.tsx';
import type { Option } from './option.ts';

interface ChipFieldProps<T> {
  label: string;
  value: T | undefined;
  onChange: (value: T | undefined) => void;
  options: readonly Option<T>[];
  hideLabel?: boolean;
  /** A press on the chosen chip gives it up. */
  clearable?: boolean;
  required?: boolean;
  error?: string | undefined;
  testId?: string;
}

/**
 * One of a few short answers, none of them chosen from the start.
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
