import { useContext, useEffect, useState } from 'react';
import { sameValue } from '#core/data/same-value.ts';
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
  const isInDialog = useContext(ModalScopeContext) !== undefined;
  const [at] = useState(() => (isInDialog ? 'dialog' : location.pathname));
  const isKnown = !isInDialog || of !== undefined;
  const [{ here: left, elsewhere }] = useStateOf(of, () =>
    isKnown ? findInterrupted(container, { at, of }, record) : {},
  );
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
    /** Undefined for a dialog that does not say what it is about: nobody could tell later where its values belong. */
    keep: isKnown ? keep : undefined,
  };

  function keep(edited: EditedRecord<T>, ids: SaveIds<T>): void {
    const place = { at, of };
    if (secrets.size === 0) {
      keepInterrupted(container, { place, edited, ids });
      return;
    }
    const values = withoutSecrets(edited.values, secrets);
    keepInterrupted(container, {
      place,
      edited: { ...edited, values },
      // They are stored together with the tried values, which would contain the secrets.
      ids: new SaveIds(),
      lacksSecret: !sameValue(values, edited.values),
    });
  }
}
