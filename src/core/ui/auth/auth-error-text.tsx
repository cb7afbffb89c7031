import styles from './auth-error-text.module.css';

/** What went wrong, under the fields of a form; nothing while it is fine. Line breaks are kept. */
export function AuthErrorText({ text }: { text: string | undefined }) {
  return (
    text && (
      <p className={styles.error} role="alert">
        {text}
      </p>
    )
  );
}
