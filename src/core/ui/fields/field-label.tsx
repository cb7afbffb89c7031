import { useText } from '#core/l10n/language.ts';
import { requiredLabel } from '#core/l10n/messages.ts';
import { VisuallyHidden } from '../visually-hidden.tsx';
import styles from './field-label.module.css';

/** What a field is called, with a mark where it must be filled: "Nom *", read out as "Nom, obligatoire". */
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
