import {
  type CheckResult,
  checkResults,
  type FunctionalCheck,
  functionalChecks,
} from '#core/codes/devices.ts';
import { isJsonObject, readJson } from '#core/data/json.ts';

/** The result of each functional check that was made on a device. */
export type FunctionalChecks = Readonly<Partial<Record<FunctionalCheck, CheckResult>>>;

/**
 * Reads checks from their stored JSON, without codes that this version does not know. Undefined if none were made.
 */
export function readFunctionalChecks(text: string | null | undefined): FunctionalChecks | undefined {
  return functionalChecksIn(readJson(text));
}

/** The same for JSON that is parsed already. */
export function functionalChecksIn(stored: unknown): FunctionalChecks | undefined {
  return isJsonObject(stored) ? inOrder(stored) : undefined;
}

/** The JSON in which checks are stored. Null if none were made. */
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
