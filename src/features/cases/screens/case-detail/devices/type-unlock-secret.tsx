/*
 * Opens one shared dialog for three cases: a code the server refused, a code never entered, and a
 * stored code to be replaced. Each opener passes its own `store` function, which decides where the
 * code goes; the dialog itself only checks the input, awaits `store` and then requests a sync.
 * Refused and new codes are written to the local database, while a replacement is sent as a server
 * action.
 */
import type { SecretType } from '#core/codes/devices.ts';
import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { type ItemSecret, storingSecret } from '#core/files/item-secrets/item-secret-api.ts';
import {
  addItemSecret,
  type NewItemSecret,
  retypeItemSecret,
} from '#core/files/item-secrets/pending-item-secrets.ts';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { serverActionProvider } from '#core/sync/server-action.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { clockProvider } from '#core/time/clock.ts';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { UnlockSecretField } from '../../../components/unlock/unlock-secret-field.tsx';
import { isValidUnlockSecret } from '../../../data/device/unlock-secret.ts';
import * as texts from './texts.ts';

/** Asks for an unlock code that the server refused, and sends it again. */
export const retypeUnlockSecret = (container: Container, itemId: string) =>
  showModal(
    container,
    <SecretDialog
      itemId={itemId}
      title={texts.retypeCode}
      store={(secret) => retypeItemSecret(container.read(appDatabaseProvider), itemId, secret)}
    />,
  );

/** Asks for the unlock code of a device that was taken in without one. */
export const typeUnlockSecret = (container: Container, device: Omit<NewItemSecret, 'createdAt'>) =>
  showModal(
    container,
    <SecretDialog
      itemId={device.caseItemId}
      title={texts.typeCode}
      store={async (secret) => {
        // Read when the form is saved, not when the dialog opens, so the time is that of the
        // entry.
        const createdAt = container.read(clockProvider)();
        // If the member says that the device is not locked, nothing is added, and the dialog
        // finishes as after any other save.
        if (secret)
          await addItemSecret(container.read(appDatabaseProvider), { ...device, createdAt }, secret);
      }}
    />,
  );

/** Asks for the unlock code of a device again, if the stored one was mistyped or the owner has changed it since. */
export const replaceUnlockSecret = (container: Container, caseId: string, itemId: string) =>
  showModal(
    container,
    <SecretDialog
      itemId={itemId}
      title={texts.retypeCode}
      isStored
      store={async (secret) => {
        // This goes through the server action rather than the table of unsent codes. Choosing "no
        // lock" sends nothing, so the stored code stays as it is.
        if (secret) await container.read(serverActionProvider).change(storingSecret(caseId, itemId, secret));
      }}
    />,
  );

interface TypedSecret {
  /**
   * Null stands for a device without a lock; `value` then has no meaning.
   */
  readonly type: SecretType | null;
  readonly value: string;
}

interface SecretDialogProps {
  itemId: string;
  title: Text;
  /**
   * Only passed on to the input field, to tell it that a code is already stored; saving does not
   * depend on it.
   */
  isStored?: boolean;
  /** Undefined for a device that is not locked after all. */
  store: (secret: ItemSecret | undefined) => Promise<void>;
}

/**
 * The three openers share the test ids and the empty PIN at the start. An earlier code is never
 * filled in, even when one is stored.
 */
function SecretDialog({ itemId, title, isStored = false, store }: SecretDialogProps) {
  const t = useText();
  const container = useContainer();
  const form = useForm<TypedSecret>(
    { type: 'pin', value: '' },
    {
      of: `unlock-code ${itemId}`,
      // A null type passes without a look at the value; any other type needs a value that is valid
      // for it.
      check: ({ type, value }) => ({
        value: !type || isValidUnlockSecret(type, value) ? undefined : fieldRequired,
      }),
      async save({ type, value }) {
        // The plain text is wrapped in `LockSecretValue` before it leaves the form. If `store`
        // rejects, the line below is not reached and no sync is requested.
        await store(type ? { type, value: new LockSecretValue(value) } : undefined);
        void container.read(syncEngineProvider).requestSync();
      },
      done: useClose(),
    },
  );
  return (
    <FormDialog title={t(title)} form={form} closesAtOnce testIds={{ save: 'secret-retype-save' }}>
      <UnlockSecretField
        keyPrefix="secret-retype"
        type={form.values.type}
        code={form.secret('value')}
        onChange={(type, value) => form.change({ type, value })}
        isStored={isStored}
      />
    </FormDialog>
  );
}
