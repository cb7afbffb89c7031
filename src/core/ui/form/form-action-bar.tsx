import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { cancel } from '#core/l10n/messages.ts';
import { type Intent, IntentButton } from '../actions/intent-button.tsx';
import { useFormFactor } from '../layout/form-factor.ts';
import styles from './form-action-bar.module.css';

interface FormActionBarProps {
  /**
   * The main button's caption. Without it there is no main button, for instance while `status` reports on something in
   * progress.
   */
  label?: string | undefined;
  /** Without it the main button is disabled. */
  onPress?: (() => unknown) | undefined;
  icon?: string | undefined;
  intent?: Intent | undefined;
  shortcut?: string | undefined;
  loading?: boolean | undefined;
  testId?: string | undefined;
  /** Without it there is no second button. */
  onCancel?: (() => unknown) | undefined;
  cancelLabel?: string | undefined;
  cancelTestId?: string | undefined;
  /** Shown in place of the cancel button. */
  secondary?: ReactNode;
  /** A message before the buttons. */
  status?: ReactNode;
  /** Why the form cannot be saved, shown above the buttons. */
  message?: ReactNode;
  barTestId?: string;
}

/** The buttons at the foot of a form's page. */
export function FormActionBar(props: FormActionBarProps) {
  const { secondary, onCancel, cancelLabel, cancelTestId, status, message, barTestId } = props;
  const { label, onPress, icon, intent, shortcut, loading, testId } = props;
  const t = useText();
  const phone = useFormFactor() === 'phone';
  const cancelButton = onCancel && (
    <IntentButton
      label={cancelLabel ?? t(cancel)}
      intent="neutral"
      variant="outline"
      onPress={onCancel}
      testId={cancelTestId}
      leadsOn
    />
  );
  const second = secondary ?? cancelButton;
  return (
    <footer className={phone ? `${styles.bar} ${styles.phone}` : styles.bar} data-testid={barTestId}>
      <div className={styles.message}>{message}</div>
      <div className={styles.content}>
        {status && <div className={styles.status}>{status}</div>}
        {second && <div className={styles.second}>{second}</div>}
        {label !== undefined && (
          <div className={styles.main}>
            <IntentButton
              label={label}
              onPress={onPress}
              icon={icon}
              intent={intent}
              shortcut={shortcut}
              loading={loading}
              testId={testId}
              leadsOn
            />
          </div>
        )}
      </div>
    </footer>
  );
}
