import type { Container } from '#core/providers/index.ts';
import { type CaseDetail, devicesOfCurrentCycle } from '../../data/detail/case-detail.ts';
import type { CaseDuplicateSeed } from '../../data/intake/open-intake.ts';
import { beginCopy } from '../intake/begin-repair.ts';

/** Opens the intake with the same customer and devices. Nothing is written until that form is saved. */
export const duplicateCase = (container: Container, detail: CaseDetail): Promise<void> =>
  beginCopy(container, seedOf(detail));

function seedOf(detail: CaseDetail): CaseDuplicateSeed {
  return {
    customerId: detail.summary.customerId,
    devices: devicesOfCurrentCycle(detail).map(({ deviceCategoryId, brand, model, serialImei, color }) => ({
      brand,
      model,
      color,
      categoryId: deviceCategoryId,
      serial: serialImei,
    })),
  };
}
