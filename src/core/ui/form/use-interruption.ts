import { useContext, useEffect, useState } from 'react';
import { useContainer } from '#core/providers/index.ts';
import { ModalScopeContext } from '../modal/modal-scope.ts';
import { confirmDiscard } from './confirm-discard.ts';
import {
  findInterrupted,
  type InterruptedForm,
  keepInterrupted,
  takeInterrupted,
} from './interrupted-forms.ts';
import { useTellOfDraft } from './use-tell-of-draft.ts';

/** What the lock did not let somebody finish of a form, and how to keep it when the lock comes. */
export function useInterruption<T extends object>(record: T, discard: () => void) {
  const container = useContainer();
  const dialog = useContext(ModalScopeContext)?.content;
  const [place] = useState(() => dialog ?? location.pathname);
  const [left] = useState(() => findInterrupted(container, place, record));
  useEffect(() => {
    if (left) takeInterrupted(container, left);
  }, [container, left]);
  useTellOfDraft(left !== undefined, async () => {
    if (await confirmDiscard(container)) discard();
  });
  return {
    left,
    keep: (form: Omit<InterruptedForm<T>, 'place'>) => keepInterrupted(container, { ...form, place }),
  };
}
