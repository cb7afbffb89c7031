/*
 * Deletes a role through a dialog that first finds its members another one. deleteRole works out
 * which roles can take them, opens the dialog and waits; the dialog's form checks the choice,
 * calls the API and closes with true. Only then is the role catalogue refreshed and the snack
 * shown.
 */
import { mdiDeleteOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { deleteLabel } from '#core/l10n/messages.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import type { Role } from '../../data/roles/role.ts';
import { rolesApiProvider, rolesCatalogueProvider } from '../../data/roles/roles-api.ts';
import { chooseAnOption } from '../../texts.ts';
import * as texts from './texts.ts';

/** Asks for another role for the members, and deletes the role. Resolves to true if it was deleted. */
export async function deleteRole(container: Container, role: Role, roles: readonly Role[]): Promise<boolean> {
  // Leaves out the role itself, which is about to go, and the owner role, so that this menu cannot
  // turn members into owners. With Owner, Cashier and Seller, deleting Cashier offers only Seller.
  const heirs = roles.filter(({ id, isOwner }) => id !== role.id && !isOwner);
  const dialog = <DeleteRoleDialog role={role} heirs={heirs} />;
  // A dialog closed without deleting gives a falsy value and ends here, with no refresh and no
  // snack.
  if (!(await showModal<boolean>(container, dialog, { size: 's' }))) return false;
  container.refresh(rolesCatalogueProvider);
  showSnack(container, container.read(screenTextProvider)(texts.roleDeleted));
  return true;
}

interface DeleteRoleDialogProps {
  role: Role;
  heirs: readonly Role[];
}

function DeleteRoleDialog({ role, heirs }: DeleteRoleDialogProps) {
  const t = useText();
  const api = useContainer().read(rolesApiProvider);
  const close = useClose<boolean>();
  // Decides both whether the menu is shown and whether a choice is required, so the form does not
  // insist on a field the user cannot see.
  const hasMembers = role.usersCount > 0;
  const form = useForm(
    { reassignTo: undefined as number | undefined },
    {
      // With 3 members and nothing chosen, the field gets chooseAnOption as its message. With 0
      // members the entry is undefined, and the role is deleted with reassignTo left undefined.
      check: ({ reassignTo }) => ({
        reassignTo: hasMembers && reassignTo === undefined ? chooseAnOption : undefined,
      }),
      save: ({ reassignTo }) => api.delete(role.id, reassignTo),
      done: () => close(true),
      failed: texts.notSaved,
    },
  );
  return (
    <FormDialog
      title={t(deleteLabel)}
      saveLabel={t(texts.confirmDeletion)}
      saveIcon={mdiDeleteOutline}
      saveIntent="danger"
      form={form}
      closesAtOnce
      testIds={{ save: 'roles-delete-confirm', message: 'roles-delete-error' }}
    >
      <p>{t(role.label)}</p>
      {hasMembers && (
        <SelectField
          {...form.field('reassignTo')}
          label={t(texts.moveMembersTo)}
          options={heirs.map(({ id, label }) => ({ value: id, label: t(label) }))}
          required
          testId="roles-delete-reassign"
        />
      )}
    </FormDialog>
  );
}
