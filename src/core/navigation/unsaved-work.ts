import { useContext, useEffectEvent, useInsertionEffect } from 'react';
import { service } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { PageContext } from './navigator.ts';

/** Something typed that goes with the page it stands on. */
export interface UnsavedWork {
  /** None for what stands over the pages, such as a dialog: it goes with the next step, wherever that leads. */
  readonly pageId: string | undefined;
  /** Asks whether it may be lost. */
  readonly ask: () => Promise<boolean>;
  /** Keeps it for its author: the app is being locked, and closes the page. */
  readonly interrupt?: (() => void) | undefined;
}

/** What is unsaved on all open pages, also those that another one hides. The latest stands last. */
export const unsavedWorkProvider = service('unsavedWork', (): UnsavedWork[] => []);

/**
 * Tells of what is typed on this page, for as long as there is some: nothing takes the page's place without a question.
 *
 *     useUnsavedWork(form.dirty && { ask: () => confirmLeaving(container), interrupt: form.interrupt });
 */
export function useUnsavedWork(work: Omit<UnsavedWork, 'pageId'> | false): void {
  const container = useContainer();
  const pageId = useContext(PageContext)?.id;
  const now = useEffectEvent(() => work || undefined);
  const isUnsaved = work !== false;
  // Other effects end while the page is hidden, and do not hear what becomes of it there.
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
