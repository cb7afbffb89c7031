import { useContext } from 'react';
import { useContainer } from '#core/providers/react.tsx';
import { ModalScopeContext } from '../modal/modal-scope.ts';
import { openModalsProvider } from '../modal/open-modals.ts';

/** What takes keys for itself while the focus is in it. */
export const openPopup =
  ':is(dialog, [role=menu], [role=listbox], [role=dialog], [role=alertdialog]):not([data-closed])';

/** Whether a key is meant for the page or the dialog that this component stands in: no other and no menu is open over it. */
export function useGetsKeys(): (event: KeyboardEvent) => boolean {
  const container = useContainer();
  const modal = useContext(ModalScopeContext);
  return ({ target, key }) => {
    const over = target instanceof Element ? target.closest(openPopup) : null;
    if (modal) return over === modal.popup.current;
    // One that fades away gets nothing more but the second Escape of somebody in a hurry, which would leave the page.
    const takesKey = key === 'Escape' ? ['open', 'leaving'] : ['open'];
    return !over && !container.read(openModalsProvider).some(({ phase }) => takesKey.includes(phase));
  };
}
