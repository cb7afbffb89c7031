import { screenTextProvider } from '#core/l10n/screen-language.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { useBack } from '#core/navigation/navigator.ts';
import { useUnsavedWork } from '#core/navigation/unsaved-work.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { confirmDanger } from '../modal/confirm.tsx';

const leaveWithoutSaving = text('Quitter sans enregistrer ?', 'Leave without saving?', 'المغادرة دون حفظ؟');
const changesWillBeLost = text(
  'Vos modifications seront perdues.',
  'Your changes will be lost.',
  'ستُفقد تعديلاتك.',
);
const leaveLabel = text('Quitter', 'Leave', 'مغادرة');

interface LeaveOptions {
  /** Keeps the changes for their author when the app is locked: `form.interrupt`. */
  interrupt: (() => void) | undefined;
  /** Until the changes are saved or refused, leaving does nothing: `form.isSaving`. */
  isSaving?: () => boolean;
  message?: Text | undefined;
  /** Whether opening another page loses the changes as well. With a draft it does not. */
  isLost?: boolean;
}

/**
 * Asks before unsaved changes are lost, whether by the back button or by opening another page, such as from a notification.
 * Returns the function that leaves the page.
 *
 *     const leave = useLeaveGuard(form.dirty, navigator.pop, { interrupt: form.interrupt });
 *     <IntentButton label={t(cancel)} onPress={leave} />
 */
export function useLeaveGuard(
  dirty: boolean,
  leave: () => unknown,
  { interrupt, isSaving, message, isLost = dirty }: LeaveOptions,
): () => Promise<void> {
  const container = useContainer();
  const guarded = async () => {
    if (isSaving?.()) return;
    if (!dirty || (await confirmLeaving(container, message))) leave();
  };
  useBack(dirty ? guarded : undefined);
  useUnsavedWork(isLost && { ask: () => confirmLeaving(container, message), interrupt });
  return guarded;
}

/** Asks before something else on the page replaces unsaved changes. */
export function confirmLeaving(container: Container, message = changesWillBeLost): Promise<boolean> {
  const t = container.read(screenTextProvider);
  return confirmDanger(container, {
    title: t(leaveWithoutSaving),
    message: t(message),
    confirmLabel: t(leaveLabel),
  });
}
