import { Choice } from './choice.tsx';
import styles from './switch.module.css';

interface SwitchProps {
  label: string;
  checked: boolean;
  /** The change applies immediately. For a choice that is saved with a form, use a `Checkbox`. */
  onChange: (checked: boolean) => void;
  detail?: string | undefined;
  error?: string | undefined;
  disabled?: boolean;
  testId?: string;
}

/**
 *     <Switch label={t(texts.shortcuts)} detail="N, /, ?" checked={shortcuts} onChange={setShortcuts} />
 */
export function Switch({ label, checked, onChange, detail, error, disabled, testId }: SwitchProps) {
  return (
    <Choice label={label} detail={detail} error={error} controlLast>
      <input
        type="checkbox"
        role="switch"
        className={styles.switch}
        checked={checked}
        aria-checked={checked}
        aria-invalid={error !== undefined}
        onChange={(event) => onChange(event.target.checked)}
        disabled={disabled}
        data-testid={testId}
      />
    </Choice>
  );
}
