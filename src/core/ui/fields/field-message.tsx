import styles from './field-message.module.css';

interface FieldMessageProps {
  /** The id for the field's `aria-describedby`. */
  id: string;
  error?: string | undefined;
  helper?: string | undefined;
  /** How much of a limited text is used, such as `12/200`. It stays beside an error. */
  used?: string | undefined;
}

/** The line under a field: the error, or otherwise the help text. */
export function FieldMessage({ id, error, helper, used }: FieldMessageProps) {
  const message = error ?? helper;
  if (!message && !used) return null;
  return (
    <p id={id} className={styles.line}>
      {message && <span className={error === undefined ? undefined : styles.error}>{message}</span>}
      {used && <span className={styles.used}>{used}</span>}
    </p>
  );
}
