import styles from './field-message.module.css';

interface FieldMessageProps {
  /** The id for the field's `aria-describedby`. */
  id: string;
  error?: string | undefined;
  helper?: string | undefined;
}

/** The line under a field: the error, or otherwise the help text. */
export function FieldMessage({ id, error, helper }: FieldMessageProps) {
  const message = error ?? helper;
  if (!message) return null;
  return (
    <p id={id} className={error === undefined ? styles.helper : `${styles.helper} ${styles.error}`}>
      {message}
    </p>
  );
}
