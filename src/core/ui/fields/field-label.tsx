import { useText } from '#core/l10n/language.ts';
import { requiredLabel } from '#core/l10n/messages.ts';
import { VisuallyHidden } from '../visually-hidden.tsx';
import styles from './field-label.module.css';

/** The label of a field, with a mark if it is required: "Nom *", which screen readers read as "Nom, obligatoire". */
export function FieldLabel({ text, required = false }: { text: string; required?: boolean | undefined }) {
  const t = useText();
  if (!required) return text;
  return (
    <span className={styles.label}>
      <span className={styles.text}>{text}</span>
      <VisuallyHidden>, {t(requiredLabel)}</VisuallyHidden>
      <span className={styles.asterisk} aria-hidden="true" data-testid="required-asterisk">
        *
      </span>
    </span>
  );
}
