import { useContext } from 'react';
import { useContainer } from '#core/providers/react.tsx';
import { ModalScopeContext } from '../modal/modal-scope.ts';
import { openModalsProvider } from '../modal/open-modals.ts';

/** Elements that receive the keys while they have the focus. */
export const openPopup =
  ':is(dialog, [role=menu], [role=listbox], [role=dialog], [role=alertdialog]):not([data-closed])';

/** Whether a key is meant for the surrounding page or dialog, because no other dialog or menu is open above it. */
export function useGetsKeys(): (event: KeyboardEvent) => boolean {
  const container = useContainer();
  const modal = useContext(ModalScopeContext);
  return ({ target, key }) => {
    const over = target instanceof Element ? target.closest(openPopup) : null;
    if (modal) return over === modal.popup.current;
    // While a dialog is closing, the page already receives keys, except for Escape: an impatient second one would leave the
    // page.
    const takesKey = key === 'Escape' ? ['open', 'leaving'] : ['open'];
    return !over && !container.read(openModalsProvider).some(({ phase }) => takesKey.includes(phase));
  };
}
