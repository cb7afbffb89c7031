import { unanswered } from '#core/api/server-needed.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import type { IssueAction } from '#core/sync/issues/issue-actions.ts';
import { issueResolverProvider } from '#core/sync/issues/issue-resolver.ts';
import type { OutboxOperation } from '#core/sync/outbox.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import * as texts from './texts.ts';

/**
 * Settles a refused action as the user has decided, and shows the result. `operation` can be any of the action's
 * operations.
 */
export function useSettle(operation: OutboxOperation) {
  const t = useText();
  const container = useContainer();
  const settle = useAction(
    async (action: IssueAction) => {
      const resolve = container.read(issueResolverProvider);
      const isSettled = await resolve(operation, action).catch(unanswered(texts.needsConnection));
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
      if (action === 'discard' && !(await confirmDanger(container, question))) return;
      await settle.run(action);
    },
  };
}
