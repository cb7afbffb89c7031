/*
 * Defines what can be done to a team member as one table of actions, which a screen offers by
 * passing it to useRecordActions. Resending and cancelling an invitation take the same path: call
 * the team API, reload the team data, then show a snack. The snack comes last, so a rejected call
 * announces no success and its error goes to whoever ran the action.
 */
import { mdiAccountMinusOutline, mdiPencilOutline, mdiSend } from '@mdi/js';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { edit } from '#core/l10n/messages.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import type { RecordAction } from '#core/ui/actions/record-actions.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import { reloadTeam, teamApiProvider } from '../data/team-api.ts';
import type { TeamMember } from '../data/team-member.ts';
import * as texts from '../texts.ts';
import { editMember } from './form/edit-member.tsx';

/**
 * Limits resending and cancelling to members whose status is 'invited'; a member with another
 * status fits neither action.
 */
const isInvited = ({ status }: TeamMember): boolean => status === 'invited';

/** The actions on a member, for the list and the member's page. */
export const memberActions = {
  edit: { label: edit, icon: mdiPencilOutline, offline: texts.needsServer, run: editMember },
  resend: {
    label: texts.resendInvitation,
    icon: mdiSend,
    intent: 'communicate',
    fits: isInvited,
    offline: texts.needsServer,
    failed: texts.teamNotLoaded,
    run: resendInvitation,
  },
  cancel: {
    label: texts.cancelInvitation,
    icon: mdiAccountMinusOutline,
    intent: 'danger',
    fits: isInvited,
    offline: texts.needsServer,
    failed: texts.teamNotLoaded,
    run: cancelInvitation,
  },
} satisfies Record<string, RecordAction<TeamMember>>;

async function resendInvitation(container: Container, { id, name }: TeamMember): Promise<void> {
  await container.read(teamApiProvider).resendInvitation(id);
  // Reached only after the API call has resolved, so a failed resend reloads nothing.
  reloadTeam(container, id);
  const t = container.read(screenTextProvider);
  showSnack(container, t(texts.invitationResent, { name: inOwnDirection(name) }));
}

/** Resolves to true if the invitation was cancelled. */
async function cancelInvitation(container: Container, { id, name }: TeamMember): Promise<boolean> {
  const t = container.read(screenTextProvider);
  const question = {
    title: t(texts.cancelInvitation),
    message: t(texts.linkStopsWorking, { name: inOwnDirection(name) }),
    confirmLabel: t(texts.cancelInvitation),
    cancelLabel: t(texts.keepInvitation),
  };
  // Nothing is sent before the user confirms. A refusal resolves to false, which keeps the member
  // page open, since its done callback leaves the page only on true.
  if (!(await confirmDanger(container, question))) return false;
  await container.read(teamApiProvider).cancelInvitation(id);
  reloadTeam(container);
  showSnack(container, t(texts.invitationCancelled));
  return true;
}
