import { useEffect, useRef, useState } from 'react';
import { noteFailure } from '#core/log/note-failure.ts';
import { useContainer } from '#core/providers/react.tsx';
import type { DraftStore } from '#core/shop/draft-store.ts';
import { useDelay } from '../timers/use-delay.ts';

/**
 * Stores what is typed into a form on this device: when the user pauses, and when the page closes, for instance with a reload
 * or the lock. `form` is undefined while there is nothing worth keeping, and must remain the same object until it changes.
 * Most forms use `useDraftForm`, which includes this.
 *
 *     const draft = useKeptDraft(drafts, isBlank ? undefined : form, form !== opened);
 *     await draft.clear(); // it was saved, or given up
 */
export function useKeptDraft<T extends object>(
  drafts: DraftStore<T> | undefined,
  form: T | undefined,
  isChanged: boolean,
) {
  const container = useContainer();
  /** Whether the last change was stored. */
  const [outcome, setOutcome] = useState<'kept' | 'failed'>();
  /** Saved or given up. What the form still shows until it is empty or closed is no draft any more. */
  const hasEnded = useRef(false);
  const keep = useDelay(
    async () => {
      if (form && hasEnded.current) return;
      try {
        await (form ? drafts?.save(form) : drafts?.remove());
        setOutcome(drafts ? 'kept' : 'failed');
      } catch (error) {
        setOutcome('failed');
        noteFailure(container, error);
      }
    },
    400,
    { finishOnLeave: true },
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change of the form is kept
  useEffect(() => {
    if (!form) hasEnded.current = false;
    if (!isChanged) return;
    if (form) drafts?.prepare(form);
    keep.start();
  }, [form, isChanged, keep]);

  async function clear(): Promise<void> {
    hasEnded.current = true;
    keep.cancel();
    setOutcome(undefined);
    await drafts?.remove();
  }

  return { isKept: outcome === 'kept' && form !== undefined, hasFailed: outcome === 'failed', clear };
}
