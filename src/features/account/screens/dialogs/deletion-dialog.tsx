/*
 * Asks for the member's password or PIN and a ticked box, then sends what waits on this device and
 * requests the deletion. The session steers it: its owner flag gives the scope, which picks the
 * texts as well as what is deleted, and its kind of secret gives the one field that is shown,
 * checked and sent. The dialog closes once the save has gone through.
 */
import { currentSessionProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { sendWhatWaits } from '#core/sync/send-what-waits.ts';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { missing } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { deleteAccount } from '../../data/delete-account.ts';
import styles from './account-dialog.module.css';
import { noSecret, SecretField, useOwnSecret } from './own-secret.tsx';
import { deletions, deviceErased, tickToConfirm } from './texts.ts';

/** Deletes the member's account, or the owner's whole shop. */
export function DeletionDialog() {
  const t = useText();
  const container = useContainer();
  const close = useClose();
  const secret = useOwnSecret();
  // Without a session this falls back to 'account', the narrower of the two deletions.
  const scope = useWatch(currentSessionProvider)?.user.isOwner ? 'shop' : 'account';
  const { title, explanation, understood } = deletions[scope];
  const form = useForm(
    { ...noSecret, isUnderstood: false },
    {
      // The computed key ties the check to the field on screen. The other secret has no field here
      // and keeps its empty start value.
      check: (values) => ({
        [secret]: missing(values[secret]),
        isUnderstood: values.isUnderstood ? undefined : tickToConfirm,
      }),
      async save(values) {
        // Sends unsynced changes first, because they belong to the shop and nobody could send them afterwards.
        await sendWhatWaits(container);
        // Runs only after the sending has resolved: if that rejects, `save` rejects too and no
        // deletion is requested.
        await deleteAccount(container, scope, { [secret]: values[secret] });
      },
      done: close,
    },
  );
  return (
    <FormDialog
      title={t(title)}
      saveLabel={t(title)}
      saveIntent="danger"
      form={form}
      closesAtOnce
      testIds={{ save: 'users.profile.delete.submit', message: 'users.profile.delete.error' }}
    >
      <p>{t(explanation)}</p>
      <p className={styles.warning}>{t(deviceErased)}</p>
      <SecretField {...form.secret(secret)} secret={secret} testId="users.profile.delete.current" />
      <Checkbox {...form.box('isUnderstood')} label={t(understood)} testId="users.profile.delete.confirm" />
    </FormDialog>
  );
}
