import { trimToNull } from '#core/data/trim-to-null.ts';
import type { ItemSecret } from '#core/files/item-secrets/item-secret-api.ts';
import { type FunctionalChecks, functionalChecksJson } from './functional-checks.ts';

/** The description of a customer's device, with its texts as they were typed. */
export interface DeviceInput {
  readonly categoryId?: string | null;
  readonly brand?: string;
  readonly model?: string;
  readonly color?: string;
  /** The serial number or IMEI. */
  readonly serial?: string;
  /** Codes such as `charger`, and anything else that the staff typed. */
  readonly accessories?: readonly string[];
  /** Codes of visible damage, and anything else that the staff typed. */
  readonly condition?: readonly string[];
  readonly conditionNote?: string;
  /** All faults in one text: the labels of the common ones, then what was typed. */
  readonly problem: string;
  readonly problemIds?: readonly string[];
  readonly checks?: FunctionalChecks;
  readonly secret?: ItemSecret;
}

/** The columns that describe a device, as they are stored. */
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
