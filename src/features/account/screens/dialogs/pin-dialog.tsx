/*
 * Takes a new PIN twice together with the current password, stores the PIN on the server and then
 * on this device. The server comes first, and its answer holds the version that the device keeps
 * with the PIN. A failure on the server keeps the dialog from reporting success, while a failure
 * on the device does not.
 */
import { rememberPin } from '#core/auth/remember-pin.ts';
import { currentSessionProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { missing } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { newPinProblems } from '#features/sign-in/data/index.ts';
import { DigitsField } from '#features/sign-in/index.ts';
import { accountApiProvider } from '../../data/account-api.ts';
import { quickPin } from '../../texts.ts';
import { SecretField } from './own-secret.tsx';
import { confirmPin, newPin } from './texts.ts';

/** Sets the PIN that unlocks the app. Closes with true once it is set. */
export function PinDialog() {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  // The password is asked for by name and not through `useOwnSecret`, since `setPin` takes a
  // password and never the old PIN.
  const form = useForm(
    { pin: '', pinConfirmation: '', current_password: '' },
    {
      of: 'own-pin',
      check: (values) => ({
        ...newPinProblems(values),
        current_password: missing(values.current_password),
      }),
      // The session is read before the request, so the PIN is remembered for the member who typed
      // it, even if the session changes while the server answers. Without a session the PIN is set
      // on the server only.
      async save({ pin, current_password }) {
        const session = container.read(currentSessionProvider);
        const version = await container.read(accountApiProvider).setPin(pin, current_password);
        // The server has stored the PIN. If this device fails to, it learns the PIN when it is next used online.
        if (session) await rememberPin(container, session, pin, { version }).catch(() => {});
      },
      // True is what the device security section waits for before it shows that the PIN was saved.
      done: () => close(true),
    },
  );
  return (
    <FormDialog
      title={t(quickPin)}
      form={form}
      closesAtOnce
      testIds={{ save: 'users.profile.pin.save', message: 'users.profile.pin.error' }}
    >
      <DigitsField
        {...form.secret('pin')}
        label={t(newPin)}
        length={6}
        required
        autoFocus
        testId="users.profile.pin.new"
      />
      <DigitsField
        {...form.secret('pinConfirmation')}
        label={t(confirmPin)}
        length={6}
        required
        testId="users.profile.pin.confirm"
      />
      <SecretField
        {...form.secret('current_password')}
        secret="current_password"
        required
        testId="users.profile.pin.password"
      />
    </FormDialog>
  );
}
