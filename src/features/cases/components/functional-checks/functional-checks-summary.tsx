import { useText } from '#core/l10n/language.ts';
import type { FunctionalChecks } from '../../data/device/functional-checks.ts';
import { functionalChecksSummaryText } from './check-marks.ts';
import { RegressedLine } from './regressed-line.tsx';
import { checksAtHandover, checksAtIntake } from './texts.ts';

interface FunctionalChecksSummaryProps {
  intakeValues?: FunctionalChecks | undefined;
  handoverValues?: FunctionalChecks | undefined;
}

/** The results of the functional checks at the intake and at the hand-over, if any were made. */
export function FunctionalChecksSummary({ intakeValues, handoverValues }: FunctionalChecksSummaryProps) {
  const t = useText();
  const before = functionalChecksSummaryText(t, intakeValues ?? {});
  const after = functionalChecksSummaryText(t, handoverValues ?? {});
  return (
    <>
      {before && <p>{t(checksAtIntake, { checks: before })}</p>}
      {after && <p>{t(checksAtHandover, { checks: after })}</p>}
      <RegressedLine before={intakeValues} now={handoverValues} />
    </>
  );
}
