import { createContext, type ReactNode, useContext, useEffect, useRef } from 'react';
import { useNavigator } from '#core/navigation/navigator.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { memberState } from '#core/shop/member-state.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';

interface List {
  readonly open: () => void;
}

/** The list that somebody left for one of its entries. */
const leftListProvider = memberState<List | undefined>('listOverDashboard', () => undefined);

const ListContext = createContext<List | undefined>(undefined);

/** Opens a list of what a figure counts. Whoever comes back from one of its entries finds it open. */
export function showOverDashboard(container: Container, content: ReactNode): void {
  const list: List = {
    open() {
      const options = { fullScreenOnPhone: true, sidePanelOnWide: true };
      void showModal(container, <ListContext value={list}>{content}</ListContext>, options);
    },
  };
  list.open();
}

/** Leaves such a list for the page of an entry. */
export function useOpenEntry(): (url: string) => void {
  const container = useContainer();
  const navigator = useNavigator();
  const close = useClose();
  const list = useContext(ListContext);
  return (url) => {
    container.set(leftListProvider, list);
    close();
    void navigator.push(url);
  };
}

/** Opens the list again each time that the dashboard comes back into sight, but not over a new one, as after the lock. */
export function useListOnReturn(): void {
  const container = useContainer();
  const isBack = useRef(false);
  useEffect(() => {
    const left = container.read(leftListProvider);
    container.set(leftListProvider, undefined);
    if (isBack.current) left?.open();
    isBack.current = true;
  }, [container]);
}
