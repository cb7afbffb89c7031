import { useContext, useEffect, useState } from 'react';
import { useContainer } from '#core/providers/react.tsx';
import { ModalScopeContext } from '../modal/modal-scope.ts';
import { confirmDiscard } from './confirm-discard.ts';
import type { EditedRecord } from './edited-record.ts';
import { type FormPlace, findInterrupted, keepInterrupted, takeInterrupted } from './interrupted-forms.ts';
import { SaveIds } from './save-ids.ts';
import { tellOfDraftIn } from './tell-of-draft-in.ts';
import { useStateOf } from './use-state-of.ts';
import { withoutSecrets } from './without-secrets.ts';

/** Finds what was typed into a form for this record before a lock, and keeps it at the next lock. */
export function useInterruption<T extends object>(record: T, of: FormPlace['of'], discard: () => void) {
  const container = useContainer();
  const dialog = useContext(ModalScopeContext)?.content;
  const [at] = useState(() => dialog ?? location.pathname);
  const [{ here: left, elsewhere }] = useStateOf(of, () => findInterrupted(container, { at, of }, record));
  const [secrets] = useState(() => new Set<string>());
  useEffect(() => {
    if (left) takeInterrupted(container, left);
  }, [container, left]);
  useEffect(() => {
    if (elsewhere) void tellOfDraftIn(container, elsewhere.branchId);
  }, [container, elsewhere]);
  return {
    left,
    /** Begins again without what was left, if the user agrees. */
    async discard() {
      if (await confirmDiscard(container)) discard();
    },
    /** The paths of fields with secrets, whose values are not kept. */
    secrets,
    keep(edited: EditedRecord<T>, ids: SaveIds<T>) {
      const hasSecrets = secrets.size > 0;
      keepInterrupted(container, {
        place: { at, of },
        edited: hasSecrets ? { ...edited, values: withoutSecrets(edited.values, secrets) } : edited,
        // The ids are stored together with the tried values, which would contain the secrets.
        ids: hasSecrets ? new SaveIds() : ids,
      });
    },
  };
}
