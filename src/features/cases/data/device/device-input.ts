import { trimToNull } from '#core/data/trim-to-null.ts';
import type { ItemSecret } from '#core/files/item-secrets/item-secret-api.ts';
import { type FunctionalChecks, functionalChecksJson } from './functional-checks.ts';

/** A customer's device as somebody describes it. Texts are as they were typed. */
export interface DeviceInput {
  readonly categoryId?: string | null;
  readonly brand?: string;
  readonly model?: string;
  readonly color?: string;
  /** The serial number or IMEI. */
  readonly serial?: string;
  /** Codes, and what else was left with it in the staff's own words. */
  readonly accessories?: readonly string[];
  /** Likewise what can be seen on it. */
  readonly condition?: readonly string[];
  readonly conditionNote?: string;
  /** The labels of the common problems that were picked, and what was said besides. */
  readonly problem: string;
  readonly problemIds?: readonly string[];
  readonly checks?: FunctionalChecks;
  readonly secret?: ItemSecret;
}

/** The columns of a device that describe it. */
export function deviceColumns(device: DeviceInput) {
  return {
    deviceCategoryId: device.categoryId ?? null,
    brand: trimToNull(device.brand),
    model: trimToNull(device.model),
    color: trimToNull(device.color),
    serialImei: trimToNull(device.serial),
    accessories: JSON.stringify(device.accessories ?? []),
    condition: JSON.stringify(device.condition ?? []),
    conditionNote: trimToNull(device.conditionNote),
    reportedProblem: device.problem.trim(),
    reportedProblemIds: JSON.stringify(device.problemIds ?? []),
    checksIntake: functionalChecksJson(device.checks),
  };
}
