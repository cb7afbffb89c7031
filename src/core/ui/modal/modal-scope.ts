import { createContext, type RefObject, useContext } from 'react';
import type { ModalContainer } from './modal-container.ts';

interface ModalScope {
  readonly id: string;
  readonly container: ModalContainer;
  readonly popup: RefObject<HTMLElement | null>;
  readonly close: (result?: unknown) => void;
}

/** What the content of a modal can know about it. */
export const ModalScopeContext = createContext<ModalScope | undefined>(undefined);

/** Closes the surrounding modal: `const close = useClose<boolean>(); close(true)`. */
export function useClose<T>(): (result?: T) => void {
  return useModalScope().close;
}

export function useModalScope(): ModalScope {
  const scope = useContext(ModalScopeContext);
  if (!scope) throw new Error('No modal around this component: open it with showModal');
  return scope;
}
