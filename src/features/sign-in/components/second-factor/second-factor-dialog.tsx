/*
 * Sends a second-factor code together with the challenge token and passes the answer to whoever
 * opened the dialog. A submit first looks for problems in the typed code and calls the server only
 * if there are none. The code, the submitted flag and the last error of the request together
 * decide which message the field shows, so they have to be changed in step.
 */
import { useRef, useState } from 'react';
import { ApiError, isOutOfReach } from '#core/api/api-error.ts';
import { authApiProvider } from '#core/auth/auth-api.ts';
import type { LoginResponse } from '#core/auth/login-response.ts';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { codeLabel } from '../../texts.ts';
import { useCodeError } from '../code/use-code-error.ts';
import * as texts from './texts.ts';

/** Asks for the second factor. Closes with the server's answer, or undefined if the user cancels. */
export function SecondFactorDialog({ challengeToken }: { challengeToken: string }) {
  const t = useText();
  const api = useContainer().read(authApiProvider);
  const close = useClose<LoginResponse>();
  const [code, setCode] = useState('');
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  const [isSubmitted, setSubmitted] = useState(false);
  const codeError = useCodeError();
  // Stays hidden until the first submit, so that nobody is told that the code is too short while
  // still typing it.
  const problem = isSubmitted ? problemOf(code) : undefined;

  const verify = useAction(
    async () => {
      try {
        return await api.completeSecondFactor(challengeToken, code);
      } catch (error) {
        // The sign-in has expired, and must begin again.
        if (error instanceof ApiError && error.code === 'verification_token_invalid') return undefined;
        // Keeps the code, so that it can be sent again. The authenticator may already show another one.
        if (isOutOfReach(error)) throw error;
        // The code and the flag are reset together. If the form still counted as submitted, the
        // empty field would say that it is required, and that would hide the server's refusal.
        setCode('');
        setSubmitted(false);
        field.current?.focus();
        // Thrown again so that the action keeps the error for the message below. Returning instead
        // would close the dialog.
        throw error;
      }
    },
    close,
    { showsError: true },
  );
  // This refusal has its own wording. Other errors, and undefined while there is none, go through
  // codeError.
  const isWrong = verify.error instanceof ApiError && verify.error.code === 'two_factor_invalid';
  // If the server was out of reach, this message stays even though the code is still in the field.
  // After other errors it disappears with the first character typed.
  const refusal = isWrong ? t(texts.wrongCode) : codeError(verify.error);
  // Checks the code again rather than using problem, which was computed in the last render and is
  // undefined there if nothing had been submitted yet.
  const submit = () => {
    setSubmitted(true);
    if (!problemOf(code)) void verify.run();
  };

  return (
    <ModalScaffold
      title={t(texts.twoFactorTitle)}
      primaryLabel={t(texts.verify)}
      onPrimary={submit}
      busy={verify.busy}
      staysWhile={verify.isRunning}
      testIds={{ primary: 'two-factor-submit' }}
    >
      <Stack gap={4}>
        <p>{t(texts.authenticatorCode)}</p>
        <TextField
          ref={field}
          label={t(codeLabel)}
          value={code}
          onChange={setCode}
          // A refused code is removed from the field, but the error stays until the user types again.
          error={problem ? t(problem) : code && !isOutOfReach(verify.error) ? undefined : refusal}
          helper={t(texts.lostDevice)}
          onEnter={submit}
          autoComplete="one-time-code"
          dir="ltr"
          autoFocus
          testId="two-factor-code"
        />
      </Stack>
    </ModalScaffold>
  );
}

/**
 * Spaces around the code do not count, so '12345 ' has 5 characters and is too short. There is no
 * upper limit, because the field also takes recovery codes, which have 11 characters with their
 * hyphen.
 */
function problemOf(code: string): Text | undefined {
  const { length } = code.trim();
  if (length === 0) return fieldRequired;
  return length < 6 ? texts.sixCharacters : undefined;
}
