/*
 * Rates a password while it is typed, with a bar and a line of advice. One score drives the width
 * of the bar, its tone and the words. Only at score 1 is passwordProblem asked as well, to choose
 * the advice that fits.
 */
import { passwordProblem } from '#core/auth/password-problem.ts';
import { passwordScore } from '#core/auth/password-score.ts';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import styles from './password-strength.module.css';
import * as texts from './texts.ts';

/** The strength of a new password, or what is missing. `isError` shows it as an error that prevents saving. */
export function PasswordStrength({ password, isError }: { password: string; isError: boolean }) {
  const t = useText();
  const score = passwordScore(password);
  // Score 0 stays neutral until isError is set, and then looks as bad as score 1. The list has
  // five entries, so the score must be a whole number from 0 to 4; a score of 3 gives 'good' and a
  // bar of 75%.
  const tone = score === 0 && !isError ? 'none' : (['bad', 'bad', 'fair', 'good', 'good'] as const)[score]!;
  return (
    <div className={`${styles.strength} ${styles[tone]}`}>
      <div className={styles.track}>
        <div className={styles.bar} style={{ width: `${score * 25}%` }} />
      </div>
      <p
        className={score > 1 ? styles.accepted : undefined}
        role="status"
        data-testid="auth.password.indicator"
      >
        {t(wordsFor(password, score), { missing: 8 - password.length })}
      </p>
    </div>
  );
}

/**
 * For a short password of 5 characters with score 1, the text says that 8 - 5 = 3 more are needed.
 * The number is zero or less from 8 characters on, but only the text for short passwords shows it.
 */
function wordsFor(password: string, score: number): Text {
  if (score === 0) return texts.eightCharacters;
  if (score > 1) return score === 2 ? texts.fairPassword : texts.goodPassword;
  const problem = passwordProblem(password);
  if (problem === 'short') return texts.moreCharacters;
  return problem === 'repetitive' ? texts.fourDifferent : texts.noSequence;
}
