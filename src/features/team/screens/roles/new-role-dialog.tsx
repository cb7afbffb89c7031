/*
 * Creates a role from a dialog that asks only for its name. The form checks the name, has the API
 * create the role, refreshes the role catalogue and closes with the new role, which becomes the
 * result of createRole. With a source role the same dialog makes a copy: its title, helper text
 * and proposed name change, and the source goes to the API.
 */
import { mdiPlus } from '@mdi/js';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { duplicate } from '#core/l10n/messages.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { missing, tooLong, tooShort } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import type { Role } from '../../data/roles/role.ts';
import { rolesApiProvider, rolesCatalogueProvider } from '../../data/roles/roles-api.ts';
import * as texts from './texts.ts';

/** Creates a role, as a copy of `source` if given. */
export function createRole(container: Container, source?: Role): Promise<Role | undefined> {
  // Resolves to undefined if the dialog is closed without creating a role.
  return showModal<Role>(container, <NewRoleDialog source={source} />, { size: 's' });
}

function NewRoleDialog({ source }: { source: Role | undefined }) {
  const t = useText();
  const container = useContainer();
  // A copy starts with the translated label and a 2, such as "Cashier 2"; otherwise the name
  // starts empty, and the user has to type one.
  const form = useForm(
    { name: source ? `${t(source.label)} 2` : '' },
    {
      of: `new-role ${source?.id}`,
      // The first check that finds something wins, as ?? moves on only after null or undefined. An
      // empty name is thus reported as missing before its length is looked at.
      check: ({ name }) => ({
        name: missing(name) ?? tooShort(name, 2) ?? tooLong(name, textLimits.member.role),
      }),
      async save({ name }, { id }) {
        const role = await container.read(rolesApiProvider).create(id, name, source);
        // Comes after create has resolved, so the catalogue is not refreshed for a role that was
        // refused.
        container.refresh(rolesCatalogueProvider);
        return role;
      },
      done: useClose<Role>(),
      failed: texts.notSaved,
    },
  );
  return (
    <FormDialog
      title={t(source ? duplicate : texts.newRole)}
      saveLabel={t(texts.create)}
      saveIcon={mdiPlus}
      form={form}
      closesAtOnce
      testIds={{ save: 'roles-new-create' }}
    >
      <TextField
        {...form.field('name')}
        label={t(texts.roleName)}
        helper={source && t(texts.copiesRole, { role: t(source.label) })}
        required
        autoFocus
        maxLength={textLimits.member.role}
        testId="roles-new-name"
      />
    </FormDialog>
  );
}
