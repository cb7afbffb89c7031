/*
 * Changes the sign-in number in two stages under one save. `save` first has `useProof` confirm the
 * new number with a code, during which the code step takes the place of the form, and then trades
 * the resulting ticket and the member's secret for the change. A confirmed number is kept in
 * state, so a save that fails over the secret can be repeated without another code.
 */
import { useState } from 'react';
import { ApiError } from '#core/api/api-error.ts';
import { authApiProvider, type OtpChallenge } from '#core/auth/auth-api.ts';
import { currentSessionProvider } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { accountPhone } from '#core/phone/account-phone.ts';
import { formatPhone } from '#core/phone/phone.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { PhoneField } from '#core/ui/fields/phone-field.tsx';
import { missing } from '#core/ui/form/checks.ts';
import { FormBody, formWidths } from '#core/ui/form/form-body.tsx';
import { FormPage } from '#core/ui/form/form-page.tsx';
import { FormSection } from '#core/ui/form/form-section.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { phoneProblem } from '#features/sign-in/data/index.ts';
import { getCode, OtpCodeStep } from '#features/sign-in/index.ts';
import { accountApiProvider } from '../../data/account-api.ts';
import { changeNumber } from '../../texts.ts';
import { noSecret, SecretField, useOwnSecret } from '../dialogs/own-secret.tsx';
import { alreadyYours, newNumber, whatItIsFor } from './texts.ts';

/** A phone number that was confirmed with a code. */
interface ProvenPhone {
  /**
   * In the form that `accountPhone` gives, so it can be compared with the session's number and
   * with the typed one after the same conversion.
   */
  readonly phone: string;
  /**
   * Stands for the confirmed code when the number is changed. The server can refuse it later, and
   * the proof is then dropped.
   */
  readonly ticket: string;
}

/** Changes the phone number with which the member signs in. Closes with the new number. */
export function ChangePhoneScreen() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const api = container.read(accountApiProvider);
  const session = useWatch(currentSessionProvider);
  const user = session?.user;
  const secret = useOwnSecret();
  const { step, proof, prove, forget } = useProof();
  const form = useForm(
    { ...noSecret, phone: '' },
    {
      // With number A in the session, typing A gives `alreadyYours` as long as no proof for A
      // exists. With a proof for A, only `phoneProblem` decides.
      check: (values) => ({
        // The member may already have the new number: the server changed it, but the answer got lost. Then saving again
        // is fine.
        phone:
          accountPhone(values.phone) === user?.phone && proof?.phone !== user?.phone
            ? alreadyYours
            : phoneProblem(values.phone),
        [secret]: missing(values[secret]),
      }),
      // Stays pending while the member types the code, because `prove` resolves only when the code
      // step answers. False means that the member went back to correct the number, so nothing was
      // changed.
      async save(values) {
        const proven = await prove(accountPhone(values.phone)!);
        if (!proven) return false;
        try {
          await api.changePhone(proven.ticket, { [secret]: values[secret] });
        } catch (error) {
          // A refused ticket would be refused again, so it is forgotten and the next save asks for
          // a new code. After other errors, such as a wrong password, the proof stays.
          if (error instanceof ApiError && error.code === 'otp_ticket_invalid') forget();
          throw error;
        }
        const { phone } = proven;
        // Puts the new number into the session as well, since this screen and others read the
        // member's number from there.
        if (session) await container.read(sessionActionsProvider).updateUser(session, { phone });
        return phone;
      },
      done: navigator.pop,
    },
  );
  // Compares converted numbers, so spacing alone does not matter if `accountPhone` levels it.
  // Typing another number makes this false, and the button offers to get a code again.
  const isProven = proof !== undefined && proof.phone === accountPhone(form.values.phone);
  // The form's state lives in this component and not in `FormPage`, so the typed values are still
  // there when the form returns.
  if (step) {
    return (
      <Page title={t(changeNumber)} maxWidth={formWidths[1]}>
        <FormBody>
          <OtpCodeStep {...step} />
        </FormBody>
      </Page>
    );
  }
  return (
    <FormPage
      title={t(changeNumber)}
      form={form}
      saveLabel={t(isProven ? changeNumber : getCode)}
      savesOnEnter
      testIds={{ save: 'users.phone.submit' }}
    >
      <FormSection>
        <p>{t(whatItIsFor)}</p>
        {user?.phone && <Note>{formatPhone(user.phone)}</Note>}
        <PhoneField {...form.field('phone')} label={t(newNumber)} autoFocus testId="users.phone.new" />
        <SecretField {...form.secret(secret)} secret={secret} testId="users.phone.secret" />
      </FormSection>
    </FormPage>
  );
}

/**
 * Confirms a phone number with a code. If the server refuses the form for another reason, the confirmed number can be
 * used again.
 */
function useProof() {
  const api = useContainer().read(authApiProvider);
  const [proof, setProof] = useState<ProvenPhone>();
  // `answer` is the resolve function of the promise that `prove` waits on. It is kept beside the
  // challenge so that the code step can end that wait.
  const [asked, ask] = useState<{ challenge: OtpChallenge; answer: (ticket?: string) => void }>();

  /** Returns undefined if the user wants to correct the number. */
  async function prove(phone: string): Promise<ProvenPhone | undefined> {
    // The same number needs no second code: the ticket from the earlier confirmation is used
    // again.
    if (proof?.phone === phone) return proof;
    const challenge = await api.requestCode(phone, 'phone_change');
    // Storing the challenge makes the code step appear, and the promise then waits for its answer:
    // a ticket, or nothing if the number is to be corrected.
    const ticket = await new Promise<string | undefined>((answer) => ask({ challenge, answer }));
    const proven = ticket === undefined ? undefined : { phone, ticket };
    // Takes the code step away after either answer. If the number is to be corrected, the next
    // line also clears any earlier proof.
    ask(undefined);
    setProof(proven);
    return proven;
  }

  const step = asked && {
    challenge: asked.challenge,
    onVerified: (ticket: string) => asked.answer(ticket),
    // Replaces the challenge but keeps `answer`, so a code sent anew still completes the save that
    // is waiting.
    onNewChallenge: (challenge: OtpChallenge) => ask({ ...asked, challenge }),
    onEdit: () => asked.answer(),
  };
  return { step, proof, prove, forget: () => setProof(undefined) };
}
