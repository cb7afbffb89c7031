import {
  type CheckResult,
  checkResults,
  type FunctionalCheck,
  functionalChecks,
} from '#core/codes/devices.ts';
import { isJsonObject, readJson } from '#core/data/json.ts';

/** What was tried on a device, and how it went. */
export type FunctionalChecks = Readonly<Partial<Record<FunctionalCheck, CheckResult>>>;

/** The checks of a stored text; nothing when none were made. Codes that are not known are left out. */
export function readFunctionalChecks(text: string | null | undefined): FunctionalChecks | undefined {
  return functionalChecksIn(readJson(text));
}

/** The checks in a JSON value that was read already. */
export function functionalChecksIn(stored: unknown): FunctionalChecks | undefined {
  return isJsonObject(stored) ? inOrder(stored) : undefined;
}

/** The form in which checks are stored: nothing when none were made. */
export function functionalChecksJson(checks: FunctionalChecks | undefined): string | null {
  const made = inOrder(checks ?? {});
  return Object.keys(made).length > 0 ? JSON.stringify(made) : null;
}

function inOrder(checks: Readonly<Record<string, unknown>>): FunctionalChecks {
  const known = functionalChecks.all.flatMap((check) => {
    const result = checkResults.read(checks[check]);
    return result ? [[check, result]] : [];
  });
  return Object.fromEntries(known);
}
