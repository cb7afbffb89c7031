/*
 * Opens a modal form in which a refused unlock code is typed anew. The form starts with an empty
 * PIN, checks the value against the chosen type, and hands the result to `retypeItemSecret`
 * together with the local database. Only after that write does it ask the sync engine for a sync,
 * and then the dialog is done.
 */
import type { SecretType } from '#core/codes/devices.ts';
import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { retypeItemSecret } from '#core/files/item-secrets/pending-item-secrets.ts';
import { useText } from '#core/l10n/language.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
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
  showModal(container, <RetypeDialog itemId={itemId} />);

interface TypedSecret {
  readonly type: SecretType | null;
  readonly value: string;
}

function RetypeDialog({ itemId }: { itemId: string }) {
  const t = useText();
  const container = useContainer();
  const form = useForm<TypedSecret>(
    { type: 'pin', value: '' },
    {
      // Without a type there is nothing to type, so null passes whatever the value holds. With a
      // type, a value that does not suit it gets the "required" error.
      check: ({ type, value }) => ({
        value: !type || isValidUnlockSecret(type, value) ? undefined : fieldRequired,
      }),
      async save({ type, value }) {
        // A null type becomes `undefined` here, and anything left in `value` is dropped with it.
        const secret = type ? { type, value: new LockSecretValue(value) } : undefined;
        await retypeItemSecret(container.read(appDatabaseProvider), itemId, secret);
        // Asked for after the awaited write, so that the sync can find the new code; if the write
        // throws, no sync is requested. The sync itself is not awaited, so the dialog need not
        // stay open for it.
        void container.read(syncEngineProvider).requestSync();
      },
      done: useClose(),
    },
  );
  return (
    <FormDialog title={t(texts.retypeCode)} form={form} closesAtOnce testIds={{ save: 'secret-retype-save' }}>
      <UnlockSecretField
        keyPrefix="secret-retype"
        type={form.values.type}
        code={form.secret('value')}
        onChange={(type, value) => form.change({ type, value })}
      />
    </FormDialog>
  );
}
