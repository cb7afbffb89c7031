/*
 * Presents one refused action, which may consist of several operations, as a single card. The main
 * operation gives the title, name and time, while the culprit among the operations gives the badge
 * and the reason. issueActionsFor derives the possible decisions from all operations, and
 * useSettle receives the same list, so that a decision is applied to the action as a whole.
 * useReason turns the culprit's error into words, with movedElsewhere covering repairs whose
 * status has changed on the server.
 */
import { mdiAlertCircleOutline, mdiSyncAlert } from '@mdi/js';
import { caseStatuses } from '#core/codes/cases.ts';
import { readObject } from '#core/data/json.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { refusalText } from '#core/l10n/refusal-texts.ts';
import { useErrorText } from '#core/l10n/use-error-text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWayTo } from '#core/navigation/way-to.ts';
import { issueActionsFor } from '#core/sync/issues/issue-actions.ts';
import { isRefused, type OutboxOperation } from '#core/sync/outbox.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Spinner } from '#core/ui/actions/spinner.tsx';
import { InvalidTransition } from '#features/cases/data/index.ts';
import type { RefusedAction } from '../../data/refused-actions.ts';
import { recordNames } from '../../texts.ts';
import { actionName } from './action-name.ts';
import { DifferenceList } from './difference-list.tsx';
import { IssueCard } from './issue-card.tsx';
import { issueLink } from './issue-link.ts';
import * as texts from './texts.ts';
import { useSettle } from './use-settle.ts';

/** Errors that would not occur if a member with more rights did the same. */
const missingRights: readonly (string | null)[] = [
  'permission_denied',
  'branch_not_allowed',
  'discount_limit_exceeded',
];

/** An action that the server has refused, with the reason and buttons to settle it. */
export function RefusedActionCard({ action }: { action: RefusedAction }) {
  const t = useText();
  const format = useFormats();
  const { operations, main, label, differences, waiting } = action;
  const settle = useSettle(operations);
  const culprit = culpritOf(operations);
  const reason = useReason(culprit);
  const name = recordNames[main.entity];
  const wayTo = useWayTo();
  const link = issueLink(action);
  // Stays undefined without a link, which hides the open button.
  const open = link && wayTo(link);
  // The culprit is unrefused only if no operation of the action was refused, which means that it
  // is waiting on something else. Of the refused ones, 'conflict' has its own badge and icon, and
  // the rest count as rejected.
  const badge = !isRefused(culprit) ? 'blocked' : culprit.state === 'conflict' ? 'conflict' : 'rejected';
  // The spinner replaces all buttons while a decision is carried out, so that no second one can be
  // started meanwhile.
  const buttons = settle.busy ? (
    <Spinner />
  ) : (
    <>
      {issueActionsFor(operations).map((decision) => (
        <IntentButton
          key={decision}
          label={t(texts.actions[decision])}
          intent={decision === 'discard' ? 'danger' : 'primary'}
          variant="outline"
          size="m"
          onPress={() => settle.run(decision)}
        />
      ))}
      {open && <IntentButton label={t(texts.open)} variant="transparent" size="m" onPress={open} />}
    </>
  );
  return (
    <IssueCard
      icon={badge === 'conflict' ? mdiSyncAlert : mdiAlertCircleOutline}
      title={[name ? t(name) : main.entity, label].filter(Boolean).join(' ')}
      badge={t(texts.badges[badge])}
      about={<DifferenceList differences={differences} />}
      actions={buttons}
    >
      <p>
        <bdi>{reason}</bdi>
      </p>
      {missingRights.includes(culprit.errorCode) && <p>{t(texts.othersMay)}</p>}
      <p>{joinFacts([t(actionName(main)), format.dateTime(main.clientTs)])}</p>
      {waiting.length > 0 && <p>{t(texts.waiting, { count: format.quantity(waiting.length) })}</p>}
    </IssueCard>
  );
}

/** The operation that caused the refusal. The others of its action were only refused with it. */
function culpritOf(operations: readonly OutboxOperation[]): OutboxOperation {
  // Operations that are merely blocked have no error of their own to explain, so they are left out
  // first.
  const refused = operations.filter(isRefused);
  // With the codes 'sync_group_failed' and 'stale_status' this picks the second, which holds the
  // real reason. If all were refused with the group, the first of them serves, and if none was
  // refused, the first operation does. The list must not be empty.
  return refused.find(({ errorCode }) => errorCode !== 'sync_group_failed') ?? refused[0] ?? operations[0]!;
}

/** The reason in the server's words, or the app's own words for its error code. */
function useReason(operation: OutboxOperation): string {
  const t = useText();
  const errorText = useErrorText();
  const format = useFormats();
  const { state, errorDetail, errorCode, entity, meta } = operation;
  // Comes first because a blocked operation is held up by another one.
  if (state === 'blocked') return t(texts.parentRefused);
  // A used device whose status was out of date, with a refund amount in its meta, gets a message
  // that names the sum. This has to come before the general handling, which would only explain the
  // status.
  const repaid = readObject(meta).refund_amount;
  if (entity === 'used_devices' && errorCode === 'stale_status' && typeof repaid === 'number') {
    return t(texts.sellerPaidTwice, { amount: format.money(repaid) });
  }
  // Checked before the server's detail, so the app's own sentence wins for this code.
  if (errorCode === 'discount_limit_exceeded') return t(texts.discountTooHigh);
  const words = errorCode ? refusalText(errorCode) : undefined;
  // A status conflict that can be explained precisely goes before the general words for the code.
  // Without either, error is undefined.
  const error = movedElsewhere(operation) ?? (words && new ExplainedError(errorCode!, words));
  // Uses the server's detail unless it is missing or empty.
  return errorDetail || errorText(error, texts.notApplied);
}

/** Explains a refused change of status if somebody else has moved the repair in the meantime. */
function movedElsewhere({ entity, errorCode, changes, serverRecord }: OutboxOperation) {
  if (entity !== 'cases' || errorCode !== 'stale_status') return undefined;
  // What the server has now, against what this device asked for.
  const current = readObject(serverRecord).status;
  const requested = readObject(changes).status;
  // Both must be known statuses to be named in an error. Otherwise the caller falls back to the
  // general words for the code.
  return caseStatuses.has(current) && caseStatuses.has(requested)
    ? new InvalidTransition(current, requested)
    : undefined;
}
