import type { ReactNode } from 'react';
import type { Container } from '#core/providers/index.ts';
import { snackProvider } from '../feedback/snack.ts';
import { type ModalOptions, openModalsProvider } from './open-modals.ts';

/**
 * Opens a dialog, sheet, side panel or full-screen page, whichever suits the screen, and gives what its content
 * closes it with: nothing when the user dismisses it. The content usually begins with a `ModalScaffold`.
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
  return new Promise((resolve) => {
    const modal = {
      size: 'm',
      dismissible: true,
      fullScreenOnPhone: false,
      sidePanelOnWide: false,
      ...options,
      id: crypto.randomUUID(),
      content,
      phase: 'open',
      settle: (result: unknown) => resolve(result as T | undefined),
    } as const;
    container.set(openModalsProvider, (modals) => [...modals, modal]);
    // What was said of the last step would cover the next one, unless somebody may still want to answer it.
    container.set(snackProvider, (said) => (said?.action ? said : undefined));
  });
}
