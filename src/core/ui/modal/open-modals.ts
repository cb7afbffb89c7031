import type { ReactNode } from 'react';
import { type Container, state } from '#core/providers/index.ts';
import type { ModalSize } from './modal-container.ts';

export interface ModalOptions {
  /** Dialogs are 400, 600 or 800 px wide, side panels 480, 560 or 640. */
  size?: ModalSize;
  /** Whether Escape, back, a tap beside it and a downward drag close it. Without, only its own buttons do. */
  dismissible?: boolean;
  /** Fills a phone's screen, rather than being a sheet. */
  fullScreenOnPhone?: boolean;
  /** Slides in from the end side on wider screens, rather than being a dialog. */
  sidePanelOnWide?: boolean;
}

export interface OpenModal extends Required<ModalOptions> {
  readonly id: string;
  readonly content: ReactNode;
  readonly openedAt: number;
  /** A modal that has left the screen stays listed while others stand on it. */
  readonly phase: 'open' | 'leaving' | 'left';
  readonly settle: (result: unknown) => void;
}

/** The modals on the screen, each standing on the one before it. */
export const openModalsProvider = state<readonly OpenModal[]>('openModals', () => []);

export function closeModal(container: Container, id: string, result?: unknown): void {
  const modal = container.read(openModalsProvider).find((open) => open.id === id);
  if (modal?.phase !== 'open') return;
  movePhase(container, id, 'leaving');
  modal.settle(result);
}

/** Takes every modal off the screen at once, as when the user signs out. Their callers get no result. */
export function dropModals(container: Pick<Container, 'read' | 'set'>): void {
  const modals = container.read(openModalsProvider);
  container.set(openModalsProvider, []);
  for (const { settle } of modals) settle(undefined);
}

/** The modal's closing animation has ended. */
export function forgetModal(container: Container, id: string): void {
  movePhase(container, id, 'left');
  container.set(openModalsProvider, (modals) =>
    modals.slice(0, modals.findLastIndex(({ phase }) => phase !== 'left') + 1),
  );
}

function movePhase(container: Container, id: string, phase: OpenModal['phase']): void {
  container.set(openModalsProvider, (modals) =>
    modals.map((modal) => (modal.id === id ? { ...modal, phase } : modal)),
  );
}
