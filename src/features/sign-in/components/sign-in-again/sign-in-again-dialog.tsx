/*
 * Signs the member of an existing session in again, by password or by SMS code, and puts the new
 * session in place of the old one. Both ways end in a server answer that goes to the function from
 * useOpen. It runs the answer through asSameMember with the old session, asks for a second factor
 * if required, and replaces the session only at the very end. Until then, a failed or cancelled
 * attempt leaves the old session as it was.
 */
import { useState } from 'react';
import { authApiProvider, type OtpChallenge } from '#core/auth/auth-api.ts';
import type { LoginResponse } from '#core/auth/login-response.ts';
import { asSameMember, signInAsSameMember } from '#core/auth/same-member.ts';
import type { AuthSession } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { passwordLabel } from '#core/auth/texts.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { formatPhone } from '#core/phone/phone.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { PasswordField } from '#core/ui/fields/password-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { getCode, signInLabel, smsCode } from '../../texts.ts';
import { OtpCodeStep } from '../code/otp-code-step.tsx';
import { SecondFactorDialog } from '../second-factor/second-factor-dialog.tsx';
import { signInAgain } from './texts.ts';

/**
 * Signs the current member in at the server, for example after they were signed in offline. They stay signed in on this
 * device whatever happens. Closes with true if it worked.
 */
export function SignInAgainDialog({ session }: { session: AuthSession }) {
  // A member without a password starts with the code. Others can switch from the password to the
  // code, but there is no way back within the dialog.
  const [byCode, setByCode] = useState(!session.user.hasPassword);
  return byCode ? (
    <ByCode session={session} />
  ) : (
    <ByPassword session={session} onCode={() => setByCode(true)} />
  );
}

/**
 * The form passes the result of save to done, so the dialog closes with whatever open resolves to,
 * false included.
 */
function ByPassword({ session, onCode }: { session: AuthSession; onCode: () => void }) {
  const t = useText();
  const api = useContainer().read(authApiProvider);
  const open = useOpen(session);
  const form = useForm(
    { password: '' },
    {
      check: ({ password }) => ({ password: password ? undefined : fieldRequired }),
      // The password is needed twice: for the request, and again in open, which hands it to signIn
      // along with the new session.
      save: async ({ password }) => open(await signInAsSameMember(api, session, password), password),
      done: useClose(),
    },
  );
  return (
    <FormDialog
      title={t(signInAgain)}
      form={form}
      saveLabel={t(signInLabel)}
      closesAtOnce
      actions={<IntentButton label={t(smsCode)} variant="transparent" onPress={onCode} />}
      testIds={{ save: 'auth.again.submit' }}
    >
      <Member session={session} />
      <PasswordField
        {...form.secret('password')}
        label={t(passwordLabel)}
        autoFocus
        testId="auth.again.password"
      />
    </FormDialog>
  );
}

/**
 * Has two steps, told apart by the challenge. Without one it offers to request a code; with one it
 * asks for that code. Sending a new code replaces the challenge, and onEdit clears it, which leads
 * back to the first step.
 */
function ByCode({ session }: { session: AuthSession }) {
  const t = useText();
  const api = useContainer().read(authApiProvider);
  const open = useOpen(session);
  const close = useClose<boolean>();
  const [challenge, setChallenge] = useState<OtpChallenge>();
  // The form has no fields. It serves to run the request, and its result becomes the challenge.
  const form = useForm(
    {},
    { save: () => api.requestCode(session.user.phone ?? '', 'login'), done: setChallenge },
  );
  // This return stands below the hooks, so that both steps call the same ones.
  if (!challenge) {
    return (
      <FormDialog title={t(signInAgain)} form={form} saveLabel={t(getCode)} closesAtOnce>
        <Member session={session} />
      </FormDialog>
    );
  }
  return (
    <ModalScaffold title={t(signInAgain)}>
      <Stack gap={4}>
        <OtpCodeStep
          challenge={challenge}
          onVerified={async (ticket) => {
            // Closes only on success, unlike the password form. If the second factor is cancelled,
            // open gives false and the dialog stays at the code.
            if (await open(await api.loginWithCode(ticket))) close(true);
          }}
          onNewChallenge={setChallenge}
          onEdit={() => setChallenge(undefined)}
        />
      </Stack>
    </ModalScaffold>
  );
}

/**
 * Shows whose account it is, as neither way lets the user enter another one. The number is
 * formatted only if there is one.
 */
function Member({ session: { user } }: { session: AuthSession }) {
  return <p>{joinFacts([user.name, user.phone && formatPhone(user.phone)])}</p>;
}

/** Replaces the current session with the new one. Resolves to false if the user did not give the second factor. */
function useOpen(session: AuthSession) {
  const container = useContainer();
  const api = container.read(authApiProvider);

  // Follows one answer until it ends in a session or in false. If a second factor is asked for,
  // the dialog brings another answer, and open calls itself with it and the same password. So
  // password, second factor, 'open' takes two rounds and gives true.
  return async function open(answer: LoginResponse, password?: string): Promise<boolean> {
    // Runs in each round, so the answer after a second factor is treated like the first one.
    const next = await asSameMember(api, session, answer);
    if (next.next === 'open') {
      // The old session goes along as the third argument, which a first sign-in leaves out.
      await container.read(sessionActionsProvider).signIn(next.session, { password }, session);
      return true;
    }
    // This dialog offers no choice of shop, so such an answer ends here and the old session stays.
    if (next.next === 'chooseShop') return false;
    const dialog = <SecondFactorDialog challengeToken={next.challengeToken} />;
    // Gives undefined if the user cancels and also if the challenge has expired. Both end as
    // false.
    const passed = await showModal<LoginResponse>(container, dialog, { size: 's', dismissible: false });
    return passed ? open(passed, password) : false;
  };
}
