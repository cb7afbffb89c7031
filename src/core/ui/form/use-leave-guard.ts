import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useBack } from '#core/navigation/navigator.ts';
import { useContainer } from '#core/providers/index.ts';
import { confirmDanger } from '../modal/confirm.tsx';

const leaveWithoutSaving = text('Quitter sans enregistrer ?', 'Leave without saving?', 'المغادرة دون حفظ؟');
const changesWillBeLost = text(
  'Vos modifications seront perdues.',
  'Your changes will be lost.',
  'ستُفقد تعديلاتك.',
);
const leaveLabel = text('Quitter', 'Leave', 'مغادرة');

/**
 * Asks before unsaved changes are lost, the back button's presses included. Gives the function that leaves.
 *
 *     const leave = useLeaveGuard(form.dirty, navigator.pop);
 *     <IntentButton label={t(cancel)} onPress={leave} />
 */
export function useLeaveGuard(dirty: boolean, leave: () => unknown, message?: string): () => Promise<void> {
  const container = useContainer();
  const t = useText();
  const guarded = async () => {
    const question = {
      title: t(leaveWithoutSaving),
      message: message ?? t(changesWillBeLost),
      confirmLabel: t(leaveLabel),
    };
    if (!dirty || (await confirmDanger(container, question))) leave();
  };
  useBack(dirty ? guarded : undefined);
  return guarded;
}
