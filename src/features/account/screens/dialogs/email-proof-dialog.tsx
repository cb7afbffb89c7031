/*
 * Asks for the member's password or PIN and hands it to the `send` function of whoever opened the
 * dialog. The outcome takes one of two ways: a refused secret stays in this dialog, while a saved
 * profile or any other error closes it and goes back as a `ProvenSave`.
 */
import { refusedFields } from '#core/api/refused-fields.ts';
import type { OwnSecret } from '#core/auth/auth-api.ts';
import { useText } from '#core/l10n/language.ts';
import { missing } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import type { Profile } from '../../data/account-api.ts';
import { noSecret, SecretField, useOwnSecret } from './own-secret.tsx';
import * as texts from './texts.ts';

/** The saved profile, or an error that concerns the form behind the dialog, and not the password or PIN. */
export type ProvenSave = { readonly profile: Profile } | { readonly error: unknown };

/** Asks for the password or PIN, and saves the new e-mail address with it. */
export function EmailProofDialog({ send }: { send: (secret: OwnSecret) => Promise<Profile> }) {
  const t = useText();
  const close = useClose<ProvenSave>();
  const secret = useOwnSecret();
  const form = useForm<typeof noSecret, ProvenSave>(noSecret, {
    check: (values) => ({ [secret]: missing(values[secret]) }),
    // Resolving means closing, so an error about something else has to be returned and not thrown.
    // If the server refuses the address itself, the dialog closes with `{ error }`, and the form
    // behind can show it.
    async save(values) {
      try {
        return { profile: await send({ [secret]: values[secret] }) };
      } catch (error) {
        // Only a refusal that names the secret on screen is thrown, because only that can be
        // corrected here.
        if (refusedFields(error)?.has(secret)) throw error;
        return { error };
      }
    },
    done: close,
  });
  return (
    <FormDialog
      title={t(texts.emailAddress)}
      form={form}
      closesAtOnce
      testIds={{ save: 'users.profile.email_proof.submit', message: 'users.profile.email_proof.error' }}
    >
      <p>{t(secret === 'current_password' ? texts.confirmWithPassword : texts.confirmWithPin)}</p>
      <SecretField
        {...form.secret(secret)}
        secret={secret}
        autoFocus
        testId="users.profile.email_proof.current"
      />
    </FormDialog>
  );
}
