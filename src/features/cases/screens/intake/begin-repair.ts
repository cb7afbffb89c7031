import { goOn } from '#core/l10n/messages.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Text } from '#core/l10n/text.ts';
import { navigatorProvider } from '#core/navigation/navigator.ts';
import type { Container } from '#core/providers/index.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import { intakeDraftStoreProvider } from '../../data/intake/intake-draft.ts';
import type { CaseDuplicateSeed } from '../../data/intake/open-intake.ts';
import { newCaseOfPath, newCasePath } from '../../paths.ts';
import * as texts from './texts.ts';

/** Opens the intake for a customer. Asks first if that would replace an unfinished intake for somebody else. */
export async function beginRepair(container: Container, customerId: string): Promise<void> {
  const draft = await container.read(intakeDraftStoreProvider)?.load();
  const isOfAnother = draft !== undefined && draft.customerId !== customerId;
  if (isOfAnother && !(await mayReplaceDraft(container, texts.newWillReplaceDraft))) return;
  void container.read(navigatorProvider).push(newCaseOfPath(customerId));
}

/**
 * Opens the intake with a copy of a repair. A copy always replaces an unfinished intake, so this asks if there is one.
 */
export async function beginCopy(container: Container, seed: CaseDuplicateSeed): Promise<void> {
  const draft = await container.read(intakeDraftStoreProvider)?.load();
  if (draft && !(await mayReplaceDraft(container, texts.copyWillReplaceDraft))) return;
  void container.read(navigatorProvider).push(newCasePath, seed);
}

function mayReplaceDraft(container: Container, message: Text): Promise<boolean> {
  const t = container.read(screenTextProvider);
  return confirmDanger(container, {
    title: t(texts.draftWillBeReplaced),
    message: t(message),
    confirmLabel: t(goOn),
  });
}
