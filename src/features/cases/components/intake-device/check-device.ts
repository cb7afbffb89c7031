import { missing, tooLong } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { isValidUnlockSecret } from '../../data/device/unlock-secret.ts';
import { type IntakeDeviceDraft, problemSummary } from '../../data/intake/intake-form-state.ts';
import { chooseCategory, problemMissing } from './texts.ts';

/** What is wrong with the description of a device. */
export function checkDevice(device: IntakeDeviceDraft): Problems<IntakeDeviceDraft> {
  const { secretType, secretValue } = device;
  const problem = problemSummary(device);
  const isDescribed = problem.length >= 2 || device.problemIds.length > 0;
  return {
    categoryId: missing(device.categoryId) && chooseCategory,
    brand: tooLong(device.brand, 60),
    model: tooLong(device.model, 80),
    color: tooLong(device.color, 30),
    serial: tooLong(device.serial, 64),
    problemText: isDescribed ? tooLong(problem, 1000) : problemMissing,
    conditionNote: tooLong(device.conditionNote, 500),
    // Its field says what it asks for.
    secretValue: (secretType && secretValue && !isValidUnlockSecret(secretType, secretValue)) || undefined,
  };
}
