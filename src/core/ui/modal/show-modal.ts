import { isValidElement, type ReactNode } from 'react';
import type { Container } from '#core/providers/index.ts';
import { snackProvider } from '../feedback/snack.ts';
import { DOUBLE_TAP_MS } from './hasty-tap.ts';
import { type ModalOptions, type OpenModal, openModalsProvider } from './open-modals.ts';

/**
 * Opens a dialog, sheet, side panel or full-screen page, depending on the screen. Resolves with the result that its content
 * passes to `close`, or undefined if the user dismisses it. The content usually starts with a `ModalScaffold`.
 *
 *     const container = useContainer();
 *     const status = await showModal<CaseStatus>(container, <StatusChoice />, { size: 's' });
 *
 *     // in StatusChoice
 *     const close = useClose<CaseStatus>();
 *     <IntentButton label={t(ready)} onPress={() => close('ready_for_pickup')} />
 */
export function showModal<T>(
  container: Container,
  content: ReactNode,
  options: ModalOptions = {},
): Promise<T | undefined> {
  if (container.read(openModalsProvider).some((open) => isPressedTwice(open, content))) {
    return Promise.resolve(undefined);
  }
  return new Promise((resolve) => {
    const modal = {
      size: 'm',
      dismissible: true,
      fullScreenOnPhone: false,
      sidePanelOnWide: false,
      ...options,
      id: crypto.randomUUID(),
      content,
      openedAt: performance.now(),
      phase: 'open',
      settle: (result: unknown) => resolve(result as T | undefined),
    } as const;
    container.set(openModalsProvider, (modals) => [...modals, modal]);
    // A message about the last step would cover the next one. It only stays if it offers an action.
    container.set(snackProvider, (said) => (said?.action ? said : undefined));
  });
}

/** The second press of a double click can arrive before the first one's dialog is drawn, and would open another on top of it. */
function isPressedTwice({ phase, content, openedAt }: OpenModal, next: ReactNode): boolean {
  const isSame = isValidElement(content) && isValidElement(next) && content.type === next.type;
  return isSame && phase === 'open' && performance.now() - openedAt < DOUBLE_TAP_MS;
}
