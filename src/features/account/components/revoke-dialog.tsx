/*
 * Asks for confirmation, ends a device's access on the server and reports success in a short
 * message. `revokeDevice` opens the dialog and waits for its result; the dialog's form calls the
 * devices API and closes with true once that has worked. The scope decides the wording, the colour
 * and icon of the button, and whether a reason and the wipe option are offered. The caller gets a
 * boolean, which tells it whether its list needs loading again.
 */
import { mdiCancel, mdiLogout } from '@mdi/js';
import { textLimits } from '#core/data/text-limits.ts';
import { unsyncedChangesLost } from '#core/l10n/counts/changes.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { type DeviceSession, devicesApiProvider, type RevokeScope } from '../data/devices-api.ts';
import { unsentLost } from '../texts.ts';
import { reasonLabel, revocations, wipeLabel } from './device-texts.ts';

interface RevokeDialogProps {
  device: DeviceSession;
  scope: RevokeScope;
}

/**
 * Explains what happens when a device loses its access, and does it if the member agrees. Returns whether it was done.
 */
export async function revokeDevice(
  container: Container,
  device: DeviceSession,
  scope: RevokeScope,
): Promise<boolean> {
  const dialog = <RevokeDialog device={device} scope={scope} />;
  // Any falsy result counts as not done, so a dialog that closes without true ends here, with no
  // message.
  if (!(await showModal<boolean>(container, dialog, { size: 's' }))) return false;
  // This runs outside a component, where the `useText` hook cannot be called, so the translator is
  // read from the container.
  showSnack(container, container.read(screenTextProvider)(revocations[scope].done));
  return true;
}

function RevokeDialog({ device, scope }: RevokeDialogProps) {
  const t = useText();
  const api = useContainer().read(devicesApiProvider);
  const close = useClose<boolean>();
  const texts = revocations[scope];
  // Covers what sets `offline_access` apart: the red button, the cancel icon, and the reason, wipe
  // and loss parts of the form.
  const isForGood = scope === 'offline_access';
  // Both fields exist for `logout` too, though they are not shown then and keep these starting
  // values.
  const form = useForm(
    { reason: '', wipe: false },
    {
      of: `revoke ${scope} ${device.id}`,
      // The values are passed on for either scope; `revoke` in the API leaves `reason` and `wipe`
      // out of a `logout` request.
      save: (values) => api.revoke(device.id, { scope, ...values }),
      // This true is what `revokeDevice` waits for before it shows its message.
      done: () => close(true),
    },
  );
  // Only the device itself knows what was done on it offline.
  const lost =
    device.pendingChanges > 0
      ? t(unsyncedChangesLost, { count: device.pendingChanges })
      : form.values.wipe && t(unsentLost);
  // `lost` is computed for both scopes but shown for `offline_access` alone. With 3 pending
  // changes the note gives that count whether or not wipe is ticked. With 0 it appears once wipe
  // is ticked, in words without a number, because the device may hold changes it has not reported.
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
          <TextField
            {...form.field('reason')}
            label={t(reasonLabel)}
            maxLength={textLimits.briefReason}
            testId="users.devices.reason"
          />
          <Checkbox {...form.box('wipe')} label={t(wipeLabel)} testId="users.devices.wipe" />
          {lost && (
            <Note tone="danger" size="m" testId="users.devices.lost">
              {lost}
            </Note>
          )}
        </>
      )}
    </FormDialog>
  );
}
