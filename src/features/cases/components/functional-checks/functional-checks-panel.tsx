import {
  type CheckResult,
  checkResults,
  type FunctionalCheck,
  functionalChecks,
} from '#core/codes/devices.ts';
import { useText } from '#core/l10n/language.ts';
import { clear, labelled } from '#core/l10n/messages.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import type { FunctionalChecks } from '../../data/device/functional-checks.ts';
import { markedCheck } from './check-marks.ts';
import styles from './functional-checks.module.css';
import { RegressedLine } from './regressed-line.tsx';
import { allOk, atIntake, hint, notSet, title } from './texts.ts';

interface FunctionalChecksPanelProps {
  /** Begins the test id of each control. */
  keyPrefix: string;
  checks: readonly FunctionalCheck[];
  values: FunctionalChecks;
  onChange: (values: FunctionalChecks) => void;
  /** How the same checks went when the device came in. */
  intakeValues?: FunctionalChecks | undefined;
}

const next: Readonly<Record<CheckResult, CheckResult>> = { ok: 'fail', fail: 'not_tested', not_tested: 'ok' };

/** What works on a device: a tap on each check, or one for all. */
export function FunctionalChecksPanel(props: FunctionalChecksPanelProps) {
  const { keyPrefix, checks, values, onChange, intakeValues } = props;
  const t = useText();
  if (checks.length === 0) return null;
  const allFine = Object.fromEntries(checks.map((check) => [check, 'ok']));
  const isEmpty = Object.keys(values).length === 0;
  return (
    <section className={styles.panel} aria-label={t(title)}>
      <header className={styles.header}>
        <h3 className={styles.title}>{t(title)}</h3>
        <IntentButton
          label={t(allOk)}
          size="m"
          variant="transparent"
          onPress={() => onChange({ ...values, ...allFine })}
          testId={`${keyPrefix}-all-ok`}
        />
        <IntentButton
          label={t(clear)}
          size="m"
          variant="transparent"
          intent="neutral"
          onPress={isEmpty ? undefined : () => onChange({})}
          testId={`${keyPrefix}-clear`}
        />
      </header>
      <Note>{t(hint)}</Note>
      <div className={styles.checks}>
        {checks.map((check) => (
          <FunctionalCheckChip
            key={check}
            check={check}
            result={values[check]}
            atIntake={intakeValues?.[check]}
            onPress={() => {
              const result = values[check];
              onChange({ ...values, [check]: result ? next[result] : 'ok' });
            }}
            testId={`${keyPrefix}-${check}`}
          />
        ))}
      </div>
      <RegressedLine before={intakeValues} now={values} testId={`${keyPrefix}-regressed`} />
    </section>
  );
}

interface FunctionalCheckChipProps {
  check: FunctionalCheck;
  result: CheckResult | undefined;
  atIntake: CheckResult | undefined;
  onPress: () => void;
  testId: string;
}

function FunctionalCheckChip({ check, result, atIntake: before, onPress, testId }: FunctionalCheckChipProps) {
  const t = useText();
  const hasRegressed = before === 'ok' && result === 'fail';
  const label = t(functionalChecks.labels[check]);
  return (
    <span className={styles.check}>
      <button
        type="button"
        className={hasRegressed ? `${styles.chip} ${styles.regressed}` : styles.chip}
        data-result={result}
        onClick={onPress}
        aria-label={t(labelled, { label, value: t(result ? checkResults.labels[result] : notSet) })}
        data-testid={testId}
      >
        {markedCheck(t, check, result)}
      </button>
      {before && (
        <span className={styles.before}>{t(atIntake, { result: t(checkResults.labels[before]) })}</span>
      )}
    </span>
  );
}
