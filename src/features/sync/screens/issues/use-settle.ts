/*
 * Carries out the user's decision on a refused action: it asks for confirmation where something
 * would be lost, calls the resolver, then shows whether the problem is settled. The question comes
 * before settle.run, so `busy` does not cover the time the dialog is open.
 */
import { unanswered } from '#core/api/server-needed.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import type { UntakenAction } from '#core/sync/issues/actions-to-settle.ts';
import type { IssueAction } from '#core/sync/issues/issue-actions.ts';
import { issueResolverProvider } from '#core/sync/issues/issue-resolver.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import * as texts from './texts.ts';

/** Settles a refused action as the user has decided, and shows the result. */
export function useSettle(operations: UntakenAction) {
  const t = useText();
  const container = useContainer();
  const settle = useAction(
    async (action: IssueAction) => {
      const resolve = container.read(issueResolverProvider);
      // Only the first operation goes to the resolver, so the list must not be empty.
      const isSettled = await resolve(operations[0]!, action).catch(unanswered(texts.needsConnection));
      showSnack(container, t(isSettled ? texts.settled : texts.refusedAgain));
    },
    undefined,
    { failed: texts.actionFailed },
  );
  const question = {
    title: t(texts.discardQuestion),
    message: t(texts.discardIsFinal),
    confirmLabel: t(texts.actions.discard),
  };
  return {
    busy: settle.busy,
    async run(action: IssueAction): Promise<void> {
      // The server's version has nothing of what is new here, such as the lines of a delivery.
      const isLost =
        action !== 'retry' && operations.some(({ op, state }) => op === 'create' && state === 'rejected');
      // A discard is always confirmed. Any other action except a retry is confirmed if at least
      // one operation is a rejected 'create'. With a rejected 'update' alone, keeping the server's
      // version runs without a question.
      if ((action === 'discard' || isLost) && !(await confirmDanger(container, question))) return;
      await settle.run(action);
    },
  };
}
