import type { ReactNode } from 'react';
import { type Container, state } from '#core/providers/index.ts';
import type { ModalSize } from './modal-container.ts';

export interface ModalOptions {
  /** Dialogs are 400, 600 or 800 px wide, side panels 480, 560 or 640. */
  size?: ModalSize;
  /**
   * Whether it can be closed with Escape, the back button, a tap outside or a drag downwards. Otherwise only its own buttons
   * close it.
   */
  dismissible?: boolean;
  /** Fills a phone's screen, instead of being a sheet. */
  fullScreenOnPhone?: boolean;
  /** On wider screens it is a panel that slides in from the side, instead of a dialog. */
  sidePanelOnWide?: boolean;
}

export interface OpenModal extends Required<ModalOptions> {
  readonly id: string;
  readonly content: ReactNode;
  readonly openedAt: number;
  /** A modal that has been closed stays in the list while others are open above it. */
  readonly phase: 'open' | 'leaving' | 'left';
  readonly settle: (result: unknown) => void;
}

/** The open modals, from the lowest to the top one. */
export const openModalsProvider = state<readonly OpenModal[]>('openModals', () => []);

export function closeModal(container: Container, id: string, result?: unknown): void {
  const modal = container.read(openModalsProvider).find((open) => open.id === id);
  if (modal?.phase !== 'open') return;
  movePhase(container, id, 'leaving');
  modal.settle(result);
}

/** Removes all modals at once, for instance when the user signs out. Their callers get no result. */
export function dropModals(container: Pick<Container, 'read' | 'set'>): void {
  const modals = container.read(openModalsProvider);
  container.set(openModalsProvider, []);
  for (const { settle } of modals) settle(undefined);
}

/** Called at the end of the modal's closing animation. */
export function forgetModal(container: Container, id: string): void {
  movePhase(container, id, 'left');
  container.set(openModalsProvider, (modals) =>
    modals.slice(0, modals.findLastIndex(({ phase }) => phase !== 'left') + 1),
  );
}

/** Resolves once no modal is open any more, for what must not disturb whoever answers one. */
export function allModalsClosed(container: Container): Promise<void> {
  const isOpen = () => container.read(openModalsProvider).some(({ phase }) => phase === 'open');
  return new Promise((resolve) => {
    if (!isOpen()) return resolve();
    const stop = container.listen(openModalsProvider, () => {
      if (isOpen()) return;
      stop();
      resolve();
    });
  });
}

function movePhase(container: Container, id: string, phase: OpenModal['phase']): void {
  container.set(openModalsProvider, (modals) =>
    modals.map((modal) => (modal.id === id ? { ...modal, phase } : modal)),
  );
}
