import { useText } from '#core/l10n/language.ts';
import { sample } from '../texts.ts';
import styles from './sample-badge.module.css';

/** Marks what belongs to the sample data, not to the shop. */
export function SampleBadge({ testId }: { testId: string }) {
  const t = useText();
  return (
    <span className={styles.badge} data-testid={testId}>
      {t(sample)}
    </span>
  );
}
