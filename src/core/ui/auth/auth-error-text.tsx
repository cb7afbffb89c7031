import styles from './auth-error-text.module.css';

/** The error message under a form's fields, if there is one. Line breaks are kept. */
export function AuthErrorText({ text }: { text: string | undefined }) {
  return (
    text && (
      <p className={styles.error} role="alert">
        {text}
      </p>
    )
  );
}
