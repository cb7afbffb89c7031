/*
 * A dialog that explains the loss of a device's access and carries it out when confirmed. The
 * scope picks the texts and decides whether the warning, the reason and the wipe option appear. On
 * submit, the form's values go to the devices API with the scope, and the dialog closes with true
 * after the server has accepted. Whoever opens it learns of success through that value; the dialog
 * shows no message of its own afterwards.
 */
import { mdiCancel, mdiLogout } from '@mdi/js';
import { unsyncedChangesLost } from '#core/l10n/counts/changes.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/index.ts';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { useCheckedForm } from '#core/ui/form/use-checked-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { type DeviceSession, devicesApiProvider, type RevokeScope } from '../../data/devices-api.ts';
import styles from '../dialogs/account-dialog.module.css';
import { AccountDialog } from '../dialogs/account-dialog.tsx';
import { reasonLabel, revocations, wipeLabel } from './texts.ts';

interface RevokeDialogProps {
  device: DeviceSession;
  scope: RevokeScope;
}

/** Says what it means for the device before its access goes; closes with true when that is done. */
export function RevokeDialog({ device, scope }: RevokeDialogProps) {
  const t = useText();
  const api = useContainer().read(devicesApiProvider);
  const close = useClose<boolean>();
  const texts = revocations[scope];
  // Also decides the look of the main button: `danger` with the cancel icon here, `primary` with
  // the logout icon for `logout`.
  const isForGood = scope === 'offline_access';
  const form = useCheckedForm(
    { reason: '', wipe: false },
    {
      // The order matters: if `revoke` fails, the await throws and `close` is not reached, so a
      // result of true means that the request succeeded.
      async submit(values) {
        // For `logout` the two values are still the starting ones, as their fields are not drawn,
        // and the API drops them from the request.
        await api.revoke(device.id, { scope, ...values });
        close(true);
      },
    },
  );
  // The warning depends on the reported count alone: with 2 pending changes it is there from the
  // start, with 0 it stays away even when wipe is ticked.
  return (
    <AccountDialog
      title={t(texts.title, { device: isolate(device.name) })}
      label={t(texts.label)}
      icon={isForGood ? mdiCancel : mdiLogout}
      intent={isForGood ? 'danger' : 'primary'}
      form={form}
      testIds={{ primary: 'users.devices.confirm', message: 'users.devices.error' }}
    >
      <p>{t(texts.message)}</p>
      {isForGood && (
        <>
          {device.pendingChanges > 0 && (
            <p className={styles.warning}>{t(unsyncedChangesLost, { count: device.pendingChanges })}</p>
          )}
          <TextField
            {...form.field('reason')}
            label={t(reasonLabel)}
            maxLength={200}
            testId="users.devices.reason"
          />
          <Checkbox
            label={t(wipeLabel)}
            checked={form.values.wipe}
            onChange={(wipe) => form.set('wipe', wipe)}
            testId="users.devices.wipe"
          />
        </>
      )}
    </AccountDialog>
  );
}
