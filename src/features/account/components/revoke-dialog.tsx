import { mdiCancel, mdiLogout } from '@mdi/js';
import { unsyncedChangesLost } from '#core/l10n/counts/changes.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/index.ts';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { type DeviceSession, devicesApiProvider, type RevokeScope } from '../../data/devices-api.ts';
import styles from '../dialogs/account-dialog.module.css';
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
  const isForGood = scope === 'offline_access';
  const form = useForm(
    { reason: '', wipe: false },
    {
      save: (values) => api.revoke(device.id, { scope, ...values }),
      done: () => close(true),
    },
  );
  return (
    <FormDialog
      title={t(texts.title, { device: isolate(device.name) })}
      saveLabel={t(texts.label)}
      saveIcon={isForGood ? mdiCancel : mdiLogout}
      saveIntent={isForGood ? 'danger' : 'primary'}
      form={form}
      closesAtOnce
      testIds={{ save: 'users.devices.confirm', message: 'users.devices.error' }}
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
          <Checkbox {...form.box('wipe')} label={t(wipeLabel)} testId="users.devices.wipe" />
        </>
      )}
    </FormDialog>
  );
}
