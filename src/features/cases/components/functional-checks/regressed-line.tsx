import { functionalChecks } from '#core/codes/devices.ts';
import { listed } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { FunctionalChecks } from '../../data/device/functional-checks.ts';
import { regressedChecks } from './check-marks.ts';
import styles from './functional-checks.module.css';
import { regressed } from './texts.ts';

interface RegressedLineProps {
  before: FunctionalChecks | undefined;
  now: FunctionalChecks | undefined;
  testId?: string;
}

/** Names the checks that a device passed when it came in and fails now, if there are any. */
export function RegressedLine({ before, now, testId }: RegressedLineProps) {
  const t = useText();
  const lost = regressedChecks(before, now);
  if (lost.length === 0) return null;
  const checks = listed(lost.map((check) => t(functionalChecks.labels[check])));
  return (
    <p className={styles.regressedLine} data-testid={testId}>
      {t(regressed, { checks })}
    </p>
  );
}
