/*
 * Lets the user pick acceptance or refusal as one boolean, through two radio buttons drawn as
 * large cards. The component keeps no choice of its own: `value` decides which card is checked,
 * and a click only reports the other answer through `onChange`. Both cards are drawn from one
 * list.
 */
import { mdiCheckCircleOutline, mdiCloseCircleOutline } from '@mdi/js';
import { useId } from 'react';
import { useText } from '#core/l10n/language.ts';
import { Icon } from '#core/ui/icon.tsx';
import styles from './answer-choice.module.css';
import * as texts from './texts.ts';

const answers = [
  {
    isAccepted: true,
    icon: mdiCheckCircleOutline,
    title: texts.accepted,
    detail: texts.customerAccepts,
    testId: 'quote-decision-accepted',
  },
  {
    isAccepted: false,
    icon: mdiCloseCircleOutline,
    title: texts.refused,
    detail: texts.customerRefuses,
    testId: 'quote-decision-refused',
  },
];

interface AnswerChoiceProps {
  /**
   * True is acceptance, false is refusal. There is no value for an open answer, so one of the two
   * cards is checked from the start.
   */
  value: boolean;
  onChange: (isAccepted: boolean) => void;
}

/** Two large buttons: the customer accepts or refuses. */
export function AnswerChoice({ value, onChange }: AnswerChoiceProps) {
  const t = useText();
  // Radio buttons with the same name exclude each other, so a generated name keeps two instances
  // on one page apart.
  const name = useId();
  return (
    <div role="radiogroup" className={styles.answers} aria-label={t(texts.customerAnswer)}>
      {answers.map(({ isAccepted, icon, title, detail, testId }) => (
        <label key={testId} className={`${styles.answer} ${isAccepted ? styles.accepted : styles.refused}`}>
          <input
            type="radio"
            name={name}
            className={styles.radio}
            checked={isAccepted === value}
            onChange={() => onChange(isAccepted)}
            data-testid={testId}
          />
          <Icon path={icon} size={32} />
          <span className={styles.title}>{t(title)}</span>
          <span className={styles.detail}>{t(detail)}</span>
        </label>
      ))}
    </div>
  );
}
