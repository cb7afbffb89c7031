/*
 * Opens a dialog in which the signed-in member must give their PIN or password, and turns its
 * outcome into a boolean. The session tells who is asked, the list of lock members supplies their
 * record, and that record decides between the two dialogs. Both close with true only after the
 * secret was accepted. No result is kept here, so a later call asks again.
 */
import { type DeviceUser, typesPassword } from '#core/auth/device-user.ts';
import { deviceUserListProvider } from '#core/auth/device-users.ts';
import { currentSessionProvider } from '#core/auth/session.ts';
import { passwordLabel } from '#core/auth/texts.ts';
import { unlockWithPassword } from '#core/auth/unlock-with-password.ts';
import { useText } from '#core/l10n/language.ts';
import { goOn } from '#core/l10n/messages.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { PasswordField } from '#core/ui/fields/password-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { lockMembers } from '../../data/lock-members.ts';
import { PinPad } from '../../screens/lock/pin-pad.tsx';
import { enterPassword, enterPin } from '../../screens/lock/texts.ts';

/**
 * Asks the signed-in member for the PIN or password that opens the lock, before something that nobody else at this device may
 * see. Resolves to whether they gave it.
 */
export async function proveIdentity(container: Container): Promise<boolean> {
  const session = container.read(currentSessionProvider);
  // Without a session there is nobody to ask, so this counts as not proved and no dialog opens.
  if (!session) return false;
  const members = lockMembers(await container.read(deviceUserListProvider).load(), session);
  // The search cannot come back empty: lockMembers adds the session's user if the stored list does
  // not have them. The assertion depends on that.
  const member = members.find(({ user }) => user.id === session.user.id)!;
  // Only the PIN pad needs the member's record. The password dialog works with the container
  // alone.
  const dialog = typesPassword(member, true) ? <ByPassword /> : <ByPin member={member} />;
  // A dialog closed without an answer gives undefined, which must count as a refusal.
  return (await showModal<boolean>(container, dialog, { size: 's' })) ?? false;
}

/**
 * The check of the PIN is left to PinPad. This dialog only closes with true when the pad reports
 * that the PIN was accepted.
 */
function ByPin({ member }: { member: DeviceUser }) {
  const t = useText();
  const close = useClose<boolean>();
  return (
    <ModalScaffold title={t(enterPin)}>
      <Stack align="center" gap={4}>
        <PinPad member={member} onAccepted={() => close(true)} />
      </Stack>
    </ModalScaffold>
  );
}

/**
 * The result of save is handed to done, which closes the dialog with it.
 */
function ByPassword() {
  const t = useText();
  const container = useContainer();
  const form = useForm(
    { password: '' },
    {
      check: ({ password }) => ({ password: password ? undefined : fieldRequired }),
      save: async ({ password }) => {
        // Must throw if the password is refused, since its result is not used and the next line
        // reports success.
        await unlockWithPassword(container, password);
        return true;
      },
      done: useClose<boolean>(),
    },
  );
  return (
    <FormDialog
      title={t(enterPassword)}
      form={form}
      saveLabel={t(goOn)}
      closesAtOnce
      testIds={{ save: 'auth.proof.submit' }}
    >
      <PasswordField
        {...form.secret('password')}
        label={t(passwordLabel)}
        autoFocus
        testId="auth.proof.password"
      />
    </FormDialog>
  );
}
