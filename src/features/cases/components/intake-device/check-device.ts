import { textLimits } from '#core/data/text-limits.ts';
import { missing, tooLong } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { isValidUnlockSecret } from '../../data/device/unlock-secret.ts';
import { type IntakeDeviceDraft, problemSummary } from '../../data/intake/intake-form-state.ts';
import { chooseCategory, problemMissing } from './texts.ts';

const limits = textLimits.device;

export function checkDevice(device: IntakeDeviceDraft): Problems<IntakeDeviceDraft> {
  const { secretType, secretValue } = device;
  const problem = problemSummary(device);
  const isDescribed = problem.length >= 2 || device.problemIds.length > 0;
  return {
    categoryId: missing(device.categoryId) && chooseCategory,
    brand: tooLong(device.brand, limits.brand),
    model: tooLong(device.model, limits.model),
    color: tooLong(device.color, limits.color),
    serial: tooLong(device.serial, limits.serial),
    problemText: isDescribed ? tooLong(problem, limits.problem) : problemMissing,
    conditionNote: tooLong(device.conditionNote, limits.conditionNote),
    // No words of its own: the field already says what a valid code looks like.
    secretValue: (secretType && secretValue && !isValidUnlockSecret(secretType, secretValue)) || undefined,
  };
}
