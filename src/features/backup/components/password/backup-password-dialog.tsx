import { useText } from '#core/l10n/language.ts';
import { confirm } from '#core/l10n/messages.ts';
import type { Container } from '#core/providers/index.ts';
import { PasswordField } from '#core/ui/fields/password-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import * as texts from './texts.ts';

interface Purpose {
  /** True to choose the password of new backups, which must be strong enough. False to open an existing backup. */
  readonly create: boolean;
}

/**
 * Asks for the password of a backup. Resolves to undefined if the user cancels.
 *
 *     const password = await showBackupPasswordDialog(container, { create: false });
 *     if (password !== undefined) await restore(file, password);
 */
export function showBackupPasswordDialog(
  container: Container,
  purpose: Purpose,
): Promise<string | undefined> {
  return showModal<string>(container, <BackupPasswordDialog {...purpose} />, { size: 's' });
}

function BackupPasswordDialog({ create }: Purpose) {
  const t = useText();
  const close = useClose<string>();
  const form = useForm(
    { password: '', confirmation: '' },
    {
      of: `backup-password ${create}`,
      check: ({ password, confirmation }) =>
        create
          ? {
              password: password.length < 8 ? texts.tooShort : undefined,
              confirmation: confirmation === password ? undefined : texts.notSame,
            }
          : {},
      save: async ({ password }) => password,
      done: close,
    },
  );
  return (
    <FormDialog
      title={t(texts.backupPassword)}
      form={form}
      closesAtOnce
      saveLabel={t(confirm)}
      testIds={{ save: 'backup-password-confirm', cancel: 'backup-password-cancel' }}
    >
      <PasswordField
        {...form.secret('password')}
        label={t(texts.backupPassword)}
        helper={create ? t(texts.cannotOpenWithout) : undefined}
        isNew={create}
        autoFocus
        testId="backup-password"
      />
      {create && (
        <PasswordField
          {...form.secret('confirmation')}
          label={t(texts.confirmPassword)}
          isNew
          testId="backup-password-confirmation"
        />
      )}
    </FormDialog>
  );
}
