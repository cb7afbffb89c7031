import { formErrors } from '#core/api/form-errors.ts';
import type { OwnSecret } from '#core/auth/auth-api.ts';
import { useText } from '#core/l10n/language.ts';
import { save } from '#core/l10n/messages.ts';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { useCheckedForm } from '#core/ui/form/use-checked-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import type { Profile } from '../../data/account-api.ts';
import { AccountDialog } from './account-dialog.tsx';
import { noSecret, SecretField, useOwnSecret } from './own-secret.tsx';
import * as texts from './texts.ts';

/** The saved profile, or what went wrong beside the secret: the form below has the fields that it is about. */
export type ProvenSave = { readonly profile: Profile } | { readonly error: unknown };

/** Asks who changes the e-mail address, and saves the change with the answer. */
export function EmailProofDialog({ send }: { send: (secret: OwnSecret) => Promise<Profile> }) {
  const t = useText();
  const close = useClose<ProvenSave>();
  const secret = useOwnSecret();
  const form = useCheckedForm(noSecret, {
    check: (values) => ({ [secret]: values[secret] ? undefined : fieldRequired }),
    async submit(values) {
      try {
        close({ profile: await send({ [secret]: values[secret] }) });
      } catch (error) {
        if (formErrors(error, [secret])?.fields[secret]) throw error;
        close({ error });
      }
    },
  });
  return (
    <AccountDialog
      title={t(texts.emailAddress)}
      label={t(save)}
      form={form}
      testIds={{ primary: 'users.profile.email_proof.submit', message: 'users.profile.email_proof.error' }}
    >
      <p>{t(secret === 'current_password' ? texts.confirmWithPassword : texts.confirmWithPin)}</p>
      <SecretField
        {...form.field(secret)}
        secret={secret}
        autoFocus
        testId="users.profile.email_proof.current"
      />
    </AccountDialog>
  );
}
