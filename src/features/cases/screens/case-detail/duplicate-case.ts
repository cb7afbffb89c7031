import { screenTextProvider } from '#core/l10n/language.ts';
import { goOn } from '#core/l10n/messages.ts';
import { navigatorProvider } from '#core/navigation/navigator.ts';
import type { Container } from '#core/providers/index.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import { type CaseDetail, devicesOfCurrentCycle } from '../../data/detail/case-detail.ts';
import { intakeDraftStoreProvider } from '../../data/intake/intake-draft.ts';
import type { CaseDuplicateSeed } from '../../data/intake/open-intake.ts';
import { newCasePath } from '../../paths.ts';
import { draftWillBeReplaced, draftWillBeReplacedDetail } from './texts.ts';

/** Takes the same devices of the same customer in again. The new repair is written when its form is saved. */
export async function duplicateCase(container: Container, detail: CaseDetail): Promise<void> {
  if (await container.read(intakeDraftStoreProvider)?.load()) {
    const t = container.read(screenTextProvider);
    const isSure = await confirmDanger(container, {
      title: t(draftWillBeReplaced),
      message: t(draftWillBeReplacedDetail),
      confirmLabel: t(goOn),
    });
    if (!isSure) return;
  }
  void container.read(navigatorProvider).push(newCasePath, seedOf(detail));
}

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
