/*
 * Gives a part of a repair its two actions, for the list of parts as well as for the question
 * about leaving ones. Both write in a transaction of the sync writer and share one failure text.
 */
import { useContainer } from '#core/providers/react.tsx';
import { decidedOn } from '#core/seen/decided-on.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import type { CasePartLine } from '../../data/repair/case-part-lines.ts';
import { markCasePartUsed, removeCasePart } from '../../data/repair/change-case-part.ts';
import { actionFailed } from './texts.ts';

/** What can be done with a part of a repair. `mayTakeOff` asks first whether it may be taken off. */
export function useCasePartActions(
  { id, state }: CasePartLine,
  caseId: string,
  mayTakeOff: () => Promise<boolean> = async () => true,
) {
  const container = useContainer();
  const writer = () => container.read(syncWriterProvider);
  const options = { failed: actionFailed };
  return {
    use: useAction(() => writer().transaction(markCasePartUsed, { id, caseId }), undefined, options),
    takeOff: useAction(
      async () => {
        // Declining ends the action here, before anything is written, and does not count as a
        // failure.
        if (!(await mayTakeOff())) return;
        // Passes on the state of the line as it was rendered, which is what the member decided on.
        await decidedOn(container, { state }, (seen) =>
          writer().transaction(removeCasePart, { id, caseId, seen }),
        );
      },
      undefined,
      options,
    ),
  };
}
