import { useText } from '#core/l10n/language.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { patternDots } from '../../data/device/unlock-secret.ts';
import { clearPattern, dotNumber } from './texts.ts';
import styles from './unlock-pattern-pad.module.css';

interface UnlockPatternPadProps {
  /** Begins the test id of each control. */
  keyPrefix: string;
  /** The dots in the order they are joined, `1-2-5-8`. */
  pattern: string;
  /** Absent where the pattern is only shown. */
  onChange?: (pattern: string) => void;
}

/** The nine dots of a phone's lock screen, each with its place in the pattern. */
export function UnlockPatternPad({ keyPrefix, pattern, onChange }: UnlockPatternPadProps) {
  const t = useText();
  const joined = patternDots(pattern);
  return (
    <div className={styles.pad}>
      <div className={styles.dots} dir="ltr">
        {[1, 2, 3, 4, 5, 6, 7, 8, 9].map((dot) => {
          const place = joined.indexOf(dot) + 1;
          return (
            <button
              key={dot}
              type="button"
              className={styles.dot}
              aria-label={t(dotNumber, { n: dot })}
              aria-pressed={place > 0}
              disabled={!onChange}
              onClick={() => place === 0 && onChange?.([...joined, dot].join('-'))}
              data-testid={`${keyPrefix}-dot-${dot}`}
            >
              {place > 0 && place}
            </button>
          );
        })}
      </div>
      {onChange && (
        <IntentButton
          label={t(clearPattern)}
          size="m"
          intent="neutral"
          variant="transparent"
          onPress={pattern ? () => onChange('') : undefined}
          testId={`${keyPrefix}-reset`}
        />
      )}
    </div>
  );
}
