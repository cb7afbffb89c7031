import styles from './field-message.module.css';

interface FieldMessageProps {
  /** What the field names in its `aria-describedby`. */
  id: string;
  error?: string | undefined;
  helper?: string | undefined;
}

/** The line under a field: what is wrong with its value, or else what helps to fill it. */
export function FieldMessage({ id, error, helper }: FieldMessageProps) {
  const message = error ?? helper;
  if (!message) return null;
  return (
    <p id={id} className={error === undefined ? styles.helper : `${styles.helper} ${styles.error}`}>
      {message}
    </p>
  );
}
