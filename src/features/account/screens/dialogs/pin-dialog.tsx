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

/** Chooses the PIN that unlocks the app; closes with true when it is set, on this device too. */
export function PinDialog() {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  const form = useForm(
    { pin: '', pinConfirmation: '', current_password: '' },
    {
      check: (values) => ({
        ...newPinProblems(values),
        current_password: missing(values.current_password),
      }),
      async save({ pin, current_password }) {
        const member = container.read(currentSessionProvider)?.user.id;
        const version = await container.read(accountApiProvider).setPin(pin, current_password);
        // The server has taken it: what fails here, the next unlocking with the server mends.
        if (member) await rememberPin(container, member, pin, { version }).catch(() => {});
      },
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
