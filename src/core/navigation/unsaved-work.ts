import { useContext, useEffectEvent, useInsertionEffect } from 'react';
import { service, state } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { PageContext } from './navigator.ts';

/** Unsaved input on a page, which is lost when that closes. */
export interface UnsavedWork {
  /** Undefined for dialogs and the like, which any change of page closes. */
  readonly pageId: string | undefined;
  /** Asks the user whether it may be lost. */
  readonly ask: () => Promise<boolean>;
  /** Called when the app is locked, which closes the page: keeps the input for its author. */
  readonly interrupt?: (() => void) | undefined;
}

/** The unsaved input on all open pages, including hidden ones, the latest last. */
export const unsavedWorkProvider = service('unsavedWork', (): UnsavedWork[] => []);

/** Counts how often the lock or something similar has closed pages with unsaved input, or a form has got its input back. */
export const interruptionsProvider = state('interruptions', () => 0);

/**
 * Declares unsaved input on this page, so that the user is asked before the page closes.
 *
 *     useUnsavedWork(form.dirty && { ask: () => confirmLeaving(container), interrupt: form.interrupt });
 */
export function useUnsavedWork(work: Omit<UnsavedWork, 'pageId'> | false): void {
  const container = useContainer();
  const pageId = useContext(PageContext)?.id;
  const now = useEffectEvent(() => work || undefined);
  const isUnsaved = work !== false;
  // Other effects end while the page is hidden, but the input is still unsaved then.
  useInsertionEffect(() => {
    if (!isUnsaved) return;
    const unsaved = container.read(unsavedWorkProvider);
    const entry: UnsavedWork = {
      pageId,
      ask: async () => (await now()?.ask()) ?? true,
      interrupt: () => now()?.interrupt?.(),
    };
    unsaved.push(entry);
    return () => void unsaved.splice(unsaved.indexOf(entry), 1);
  }, [container, pageId, isUnsaved]);
}
