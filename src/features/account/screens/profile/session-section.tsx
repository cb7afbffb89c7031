/*
 * Offers three ways to end the use of this account on the device. Locking and signing out run
 * through useAction, whose busy flag drives the loading state of their buttons, while deletion
 * just opens a dialog that takes over from there. The deletion button is titled for the shop if
 * the user owns it, and for the account otherwise.
 */
import { lockForOthers } from '#core/auth/lock-for-others.ts';
import type { SessionUser } from '#core/auth/session.ts';
import { canReachServer, noWayBack, offlineSignOut, signOutOfDevice } from '#core/auth/sign-out.ts';
import { signOutLabel, switchUser } from '#core/auth/texts.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Row } from '#core/ui/layout/stack.tsx';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import * as texts from '../../texts.ts';
import { DeletionDialog } from '../dialogs/deletion-dialog.tsx';
import { deletions } from '../dialogs/texts.ts';

/** Locks the app, signs out, or deletes the account. */
export function SessionSection({ user }: { user: SessionUser }) {
  const t = useText();
  const container = useContainer();
  const signOut = useAction(async () => {
    // The server is tried before the question is put, because the answer picks the wording: with a
    // connection there is only a title, without one the noWayBack message is added.
    const question = (await canReachServer(container))
      ? { title: t(texts.signOutHere), message: null }
      : { title: t(offlineSignOut), message: t(noWayBack) };
    // Any answer but a yes ends the action here, with the user still signed in.
    if (await confirmDanger(container, { ...question, confirmLabel: t(signOutLabel) }))
      await signOutOfDevice(container);
  });
  const lock = useAction(() => lockForOthers(container));

  return (
    <Row testId="users.profile.session">
      <IntentButton
        label={t(switchUser)}
        intent="neutral"
        variant="outline"
        loading={lock.busy}
        onPress={lock.run}
        testId="users.profile.switch_user"
      />
      <IntentButton
        label={t(signOutLabel)}
        intent="danger"
        variant="outline"
        loading={signOut.busy}
        onPress={signOut.run}
        testId="users.profile.sign_out"
      />
      <IntentButton
        label={t(deletions[user.isOwner ? 'shop' : 'account'].title)}
        intent="danger"
        variant="transparent"
        onPress={() => showModal(container, <DeletionDialog />, { size: 's' })}
        testId="users.profile.delete"
      />
    </Row>
  );
}
