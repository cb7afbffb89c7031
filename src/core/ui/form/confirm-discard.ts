/*
 * Asks whether a draft may be thrown away and hands back the answer. Nothing is emptied here; that
 * is left to the caller.
 */
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { confirmDanger } from '../modal/confirm.tsx';
import { allWillBeLost, discardDraft, discardQuestion } from './draft-texts.ts';

/** Asks before a form is emptied. */
export function confirmDiscard(container: Container): Promise<boolean> {
  // Read from the container, since hooks such as `useText` work only while a component renders.
  const t = container.read(screenTextProvider);
  return confirmDanger(container, {
    title: t(discardQuestion),
    message: t(allWillBeLost),
    confirmLabel: t(discardDraft),
  });
}
