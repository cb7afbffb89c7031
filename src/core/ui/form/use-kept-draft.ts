import { useEffect, useState } from 'react';
import { text } from '#core/l10n/text.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { type Provider, useContainer } from '#core/providers/index.ts';
import type { DraftStore } from '#core/shop/draft-store.ts';
import { useDelay } from '../timers/use-delay.ts';

/** Said when a form opens with what was left in it. */
export const draftRestored = text('Brouillon restauré', 'Draft restored', 'تمت استعادة المسودة');

/**
 * Keeps what is typed into a form on this device: whenever its user pauses, and when the page goes, as with a reload or
 * the lock. `form` is nothing while there is nothing worth keeping, and must stay the same object until it changes.
 *
 *     const draft = useKeptDraft(intakeDraftStoreProvider, isBlank ? undefined : form, form !== opened);
 *     await draft.clear(); // it was saved, or given up
 */
export function useKeptDraft<T extends object>(
  store: Provider<DraftStore<T> | undefined>,
  form: T | undefined,
  isChanged: boolean,
) {
  const container = useContainer();
  // The draft belongs to whoever opened the form, also while the app is being locked.
  const [drafts] = useState(() => container.read(store));
  const [isKept, setKept] = useState(false);
  const keep = useDelay(
    async () => {
      try {
        await (form ? drafts?.save(form) : drafts?.remove());
        setKept(true);
      } catch (error) {
        setKept(false);
        noteFailure(container, error);
      }
    },
    400,
    { finishOnLeave: true },
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change of the form is kept
  useEffect(() => {
    if (!isChanged) return;
    if (form) drafts?.prepare(form);
    keep.start();
  }, [form, isChanged, keep]);

  async function clear(): Promise<void> {
    keep.cancel();
    setKept(false);
    await drafts?.remove();
  }

  return { drafts, isKept: isKept && form !== undefined, clear };
}
