import { useContext } from 'react';
import { useContainer } from '#core/providers/index.ts';
import { ModalScopeContext } from '../modal/modal-scope.ts';
import { openModalsProvider } from '../modal/open-modals.ts';

const popups = '[role=menu], [role=listbox], [role=dialog], [role=alertdialog]';

/** Whether a key is meant for the page or the dialog that this component stands in: no other and no menu is open over it. */
export function useGetsKeys(): (event: KeyboardEvent) => boolean {
  const container = useContainer();
  const modal = useContext(ModalScopeContext);
  return ({ target }) => {
    const over = target instanceof Element ? target.closest(popups) : null;
    return modal ? over === modal.popup.current : !over && container.read(openModalsProvider).length === 0;
  };
}
