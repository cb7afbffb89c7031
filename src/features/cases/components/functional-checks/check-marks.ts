import { type CheckResult, type FunctionalCheck, functionalChecks } from '#core/codes/devices.ts';
import { listed } from '#core/l10n/isolate.ts';
import type { Translate } from '#core/l10n/text.ts';
import type { FunctionalChecks } from '../../data/device/functional-checks.ts';

const marks: Readonly<Record<CheckResult, string>> = { ok: '✓', fail: '✗', not_tested: '–' };

/** `✓ Micro`; the bare name of a check that was not made. */
export function markedCheck(t: Translate, check: FunctionalCheck, result: CheckResult | undefined): string {
  const label = t(functionalChecks.labels[check]);
  return result ? `${marks[result]} ${label}` : label;
}

/** `✓ Tactile, ✗ Affichage` */
export function functionalChecksSummaryText(t: Translate, checks: FunctionalChecks): string {
  const made = functionalChecks.all.filter((check) => checks[check]);
  return listed(made.map((check) => markedCheck(t, check, checks[check])));
}

/** The checks that a device passed when it came in and fails now. */
export function regressedChecks(
  before: FunctionalChecks | undefined,
  now: FunctionalChecks | undefined,
): FunctionalCheck[] {
  return functionalChecks.all.filter((check) => before?.[check] === 'ok' && now?.[check] === 'fail');
}
