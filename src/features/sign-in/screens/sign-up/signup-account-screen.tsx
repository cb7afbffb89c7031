/*
 * Collects the names, password and optional PIN, and registers them for the phone or ticket that
 * earlier pages left in the sign-up flow. The form checks its values with accountProblems and
 * saves through register. An 'open' answer signs the user in, leads to /setup and empties the
 * flow. A flow without a phone leads back to the phone page.
 */
import { useEffect, useState } from 'react';
import { authApiProvider, type Registration } from '#core/auth/auth-api.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { passwordLabel } from '#core/auth/texts.ts';
import { useLanguage, useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { firstSyncBackgroundedProvider } from '#core/sync/first-sync.ts';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { PasswordField } from '#core/ui/fields/password-field.tsx';
import { PersonNameField } from '#core/ui/fields/person-name-field.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { SaveIds } from '#core/ui/form/save-ids.ts';
import { useForm } from '#core/ui/form/use-form.ts';
import { DigitsField } from '../../components/code/digits-field.tsx';
import { PasswordStrength } from '../../components/password/password-strength.tsx';
import { SubmitButton } from '../../components/submit-button.tsx';
import { setSignup, signupFlowProvider, signupNeedsCodeProvider } from '../../data/signup-flow.ts';
import { signupPhonePath } from '../../paths.ts';
import { accountProblems, type NewAccount } from './account-problems.ts';
import { SignupError } from './signup-error.tsx';
import * as texts from './texts.ts';

const blank: NewAccount = {
  name: '',
  shop_name: '',
  password: '',
  usePin: false,
  pin: '',
  pinConfirmation: '',
};

/** The last page of the sign-up. Creates the account and the shop, and opens it. */
export function SignupAccountScreen() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const locale = useLanguage();
  // Kept in state so that one instance lasts across renders, and a second try asks the same object
  // for its id.
  const [keys] = useState(() => new SaveIds<Registration>());
  const flow = useWatch(signupFlowProvider);
  const needsCode = useWatch(signupNeedsCodeProvider);
  // The password is optional only if a PIN is chosen and the sign-up needs a code. With a PIN but
  // needsCode false, it is still required.
  const needsPassword = (account: NewAccount) => !account.usePin || !needsCode;
  const form = useForm(blank, {
    check: (account) => accountProblems(account, needsPassword(account)),
    save: register,
  });

  const { phone, ticket } = flow ?? {};
  // An undefined flow is not the same as an empty one: undefined shows nothing and stays here,
  // while {} has no phone and leads back to the phone page.
  const isForNobody = flow !== undefined && !phone;
  // Navigating is a side effect, so it waits until after the render, which shows nothing without a
  // phone.
  useEffect(() => {
    if (isForNobody) navigator.go(signupPhonePath);
  }, [isForNobody, navigator]);

  async function register(account: NewAccount): Promise<void> {
    if (!phone) return;
    // An untyped password goes to both register and signIn as undefined, not as an empty string.
    const password = account.password || undefined;
    // The switch decides, not the field: digits left in the PIN field after switching it off are
    // not sent.
    const pin = account.usePin ? account.pin : undefined;
    // A ticket from the code page stands in for the phone. The phone itself is sent only when
    // there is no ticket.
    const registration: Registration = {
      owner: ticket ? { otp_ticket: ticket } : { phone },
      name: account.name.trim(),
      shopName: account.shop_name.trim(),
      password,
      pin,
      locale,
    };
    const answer = await container.read(authApiProvider).register(registration, keys.idOf(registration));
    // Only an 'open' answer goes on to the session used below. With any other, the flow keeps its
    // phone and ticket.
    if (answer.next !== 'open') return;
    await container.read(sessionActionsProvider).signIn(answer.session, { password, pin });
    // A new shop has no data to wait for.
    container.set(firstSyncBackgroundedProvider, true);
    navigator.go('/setup');
    // Emptied after navigating, because a flow without a phone would make the effect above send
    // this screen to the phone page.
    setSignup(container, {});
  }

  // Has to stay below the hooks, which React needs to run in the same order in each render.
  if (!phone) return null;
  const { values } = form;
  // Worked out from the current values, so the label and the strength hint change as soon as the
  // PIN switch does.
  const isPasswordNeeded = needsPassword(values);
  return (
    <AuthLayout
      title={t(texts.accountTitle)}
      subtitle={t(texts.almostDone)}
      allowBack
      actions={<SubmitButton label={t(texts.createShop)} form={form} testId="auth.signup.account.submit" />}
    >
      <PersonNameField
        {...form.field('name')}
        label={t(texts.yourName)}
        autoComplete="name"
        autoFocus
        testId="auth.signup.name"
      />
      <TextField
        {...form.field('shop_name')}
        label={t(texts.shopName)}
        autoComplete="organization"
        testId="auth.signup.shop"
      />
      <PasswordField
        {...form.secret('password')}
        label={t(isPasswordNeeded ? passwordLabel : texts.passwordOptional)}
        isNew
        testId="auth.signup.password"
      />
      <PasswordStrength password={values.password} isError={form.isChecked && isPasswordNeeded} />
      <Switch
        {...form.box('usePin')}
        label={t(texts.usePin)}
        detail={t(texts.quickSignIn)}
        testId="auth.signup.use_pin"
      />
      {values.usePin && (
        <>
          <DigitsField
            {...form.secret('pin')}
            label={t(texts.pinLabel)}
            length={6}
            testId="auth.signup.pin"
          />
          <DigitsField
            {...form.secret('pinConfirmation')}
            label={t(texts.confirmPin)}
            length={6}
            testId="auth.signup.pin_confirm"
          />
        </>
      )}
      <SignupError form={form} />
    </AuthLayout>
  );
}
