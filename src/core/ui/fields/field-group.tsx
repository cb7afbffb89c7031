import { type ReactNode, useId } from 'react';
import chips from '../chips/chip-lines.module.css';
import { useChipKeys } from '../chips/use-chip-keys.ts';
import styles from './field-group.module.css';
import { FieldLabel } from './field-label.tsx';
import { FieldMessage } from './field-message.tsx';

interface FieldGroupProps {
  label: string;
  /** Screen readers still read the label. */
  hideLabel?: boolean | undefined;
  required?: boolean;
  error?: string | undefined;
  helper?: string | undefined;
  /** The controls, in as many lines as they need. */
  children: ReactNode;
  testId?: string;
}

/**
 * Several controls that together answer one question, such as chips.
 *
 *     <FieldGroup label={t(texts.accessories)}>
 *       {accessories.map((accessory) => <Chip key={accessory} … />)}
 *     </FieldGroup>
 */
export function FieldGroup(props: FieldGroupProps) {
  const { label, hideLabel = false, required, error, helper, children, testId } = props;
  const id = useId();
  const keys = useChipKeys();
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot be laid out with its legend
    <div
      role="group"
      className={styles.group}
      aria-label={hideLabel ? label : undefined}
      aria-labelledby={hideLabel ? undefined : id}
      aria-invalid={error !== undefined}
      aria-describedby={(error ?? helper) ? `${id}-message` : undefined}
      data-testid={testId}
    >
      {!hideLabel && (
        <span id={id} className={styles.label}>
          <FieldLabel text={label} required={required} />
        </span>
      )}
      <div className={`${styles.controls} ${chips.lines}`} {...keys}>
        {children}
      </div>
      <FieldMessage id={`${id}-message`} error={error} helper={helper} />
    </div>
  );
}
