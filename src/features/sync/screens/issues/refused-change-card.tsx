/*
 * Presents a single refused operation as a card, with its reason, its time and the decisions open
 * to the user. The operation supplies the state, the texts and the list of decisions, and
 * useSettle carries out the one that is chosen. useReason prefers the server's words and otherwise
 * builds an error, for which movedElsewhere gives the more precise form when a repair's status has
 * changed on the server.
 */
import { mdiAlertCircleOutline, mdiSyncAlert } from '@mdi/js';
import { caseStatuses } from '#core/codes/cases.ts';
import { readObject } from '#core/data/json.ts';
import { useErrorText } from '#core/l10n/error-text.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { refusalText } from '#core/l10n/refusal-texts.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { issueActionsFor } from '#core/sync/issues/issue-actions.ts';
import type { OutboxOperation } from '#core/sync/outbox.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Spinner } from '#core/ui/actions/spinner.tsx';
import { InvalidTransition } from '#features/cases/index.ts';
import type { RefusedChange } from '../../data/refused-changes.ts';
import { changeNames, recordNames } from '../../texts.ts';
import { IssueCard } from './issue-card.tsx';
import { issueLink } from './issue-link.ts';
import * as texts from './texts.ts';
import { useSettle } from './use-settle.ts';

/** A change of this device that the server refused: why, and what can be done. */
export function RefusedChangeCard({ change }: { change: RefusedChange }) {
  const t = useText();
  const format = useFormats();
  const navigator = useNavigator();
  const { operation, label, waiting } = change;
  const { entity, op, state, clientTs } = operation;
  const settle = useSettle(operation);
  const reason = useReason(change);
  // May be missing for an entity without a display name. The title then shows the entity's own
  // name.
  const name = recordNames[entity];
  const link = issueLink(change);
  // An operation without a name of its own is described as an update.
  const kind = op in changeNames ? changeNames[op as keyof typeof changeNames] : changeNames.update;
  // Only 'conflict' and 'blocked' have their own badge here. Every other state shows as rejected.
  const badge = state === 'conflict' || state === 'blocked' ? texts.badges[state] : texts.badges.rejected;
  // While one decision is running, the spinner takes the place of all buttons, so that it cannot
  // be followed by a contrary one.
  const actions = settle.busy ? (
    <Spinner />
  ) : (
    <>
      {issueActionsFor(operation).map((action) => (
        <IntentButton
          key={action}
          label={t(texts.actions[action])}
          intent={action === 'discard' ? 'danger' : 'primary'}
          variant="outline"
          size="m"
          onPress={() => settle.run(action)}
        />
      ))}
      {link && (
        <IntentButton
          label={t(texts.open)}
          variant="transparent"
          size="m"
          onPress={() => void navigator.push(link)}
        />
      )}
    </>
  );
  return (
    <IssueCard
      icon={state === 'conflict' ? mdiSyncAlert : mdiAlertCircleOutline}
      title={[name ? t(name) : entity, label].filter(Boolean).join(' ')}
      badge={t(badge)}
      actions={actions}
    >
      <p>
        <bdi>{reason}</bdi>
      </p>
      <p>{joinFacts([t(kind), format.dateTime(clientTs)])}</p>
      {waiting.length > 0 && <p>{t(texts.waiting, { count: format.quantity(waiting.length) })}</p>}
    </IssueCard>
  );
}

/** In the server's words, or in the app's own where it only gave a code. */
function useReason({ operation }: RefusedChange): string {
  const t = useText();
  const errorText = useErrorText();
  const { state, errorDetail, errorCode } = operation;
  // A blocked operation was held up by another one, so its own error fields are not consulted.
  if (state === 'blocked') return t(texts.parentRefused);
  // Undefined if there is no code or no text for it.
  const words = errorCode ? refusalText(errorCode) : undefined;
  // The order matters: 'stale_status' may also have general words, which say less than the two
  // statuses do.
  const error = movedElsewhere(operation) ?? (words && new ExplainedError(errorCode!, words));
  // An empty detail counts as none, so the card does not end up with a blank reason.
  return errorDetail || errorText(error, texts.notApplied);
}

/** Where somebody else took a repair that this device wanted to move. */
function movedElsewhere({ entity, errorCode, changes, serverRecord }: OutboxOperation) {
  // Only a repair with an outdated status is explained this way. Any other refusal returns
  // undefined and leaves the choice of words to useReason.
  if (entity !== 'cases' || errorCode !== 'stale_status') return undefined;
  // Taken from the server's copy of the record, while the requested status comes from the changes
  // of this device.
  const current = readObject(serverRecord).status;
  const requested = readObject(changes).status;
  // A missing or unknown status on either side gives undefined, because the error needs two valid
  // ones.
  return caseStatuses.has(current) && caseStatuses.has(requested)
    ? new InvalidTransition(current, requested)
    : undefined;
}
