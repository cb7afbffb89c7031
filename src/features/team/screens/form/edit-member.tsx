/*
 * Edits an existing member in a dialog. `editMember` loads the team first, because the roles and
 * branches to choose from come with it, and then waits for the dialog. Only after a save does it
 * refresh the team and the member and show a message. The dialog follows the live member while it
 * is open, and sends just the changed fields, together with the rights that they replace.
 */
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import { formatPhone } from '#core/phone/phone.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { PersonNameField } from '#core/ui/fields/person-name-field.tsx';
import { PhoneField } from '#core/ui/fields/phone-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { reloadTeam, teamApiProvider, teamMemberProvider, teamProvider } from '../../data/team-api.ts';
import type { Team, TeamMember } from '../../data/team-member.ts';
import * as words from '../../texts.ts';
import { MemberFields } from './member-fields.tsx';
import * as texts from './texts.ts';
import { checkMember, memberValues, typedMember } from './typed-member.ts';

export async function editMember(container: Container, member: TeamMember): Promise<void> {
  const team = await container.load(teamProvider);
  const dialog = <MemberDialog opened={member} team={team} />;
  // Only `done` closes the dialog with true. Closing it in another way ends here, without a
  // refresh or a message.
  if (!(await showModal<boolean>(container, dialog, { fullScreenOnPhone: true }))) return;
  reloadTeam(container, member.id);
  showSnack(container, container.read(screenTextProvider)(words.memberSaved));
}

function MemberDialog({ opened, team }: { opened: TeamMember; team: Team }) {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  // The member passed in stands in until the live one has data. After that, a refresh brings new
  // values into the form.
  const member = useWatch(teamMemberProvider(opened.id)).data ?? opened;
  const form = useForm(typedMember(member), {
    of: `edit-member ${member.id}`,
    check: checkMember,
    async save(_, { changes, before: { roleId, branchIds } }) {
      // Holds the former value of a right only if that right was changed. The test is for the key
      // and not for the value, because an empty `branchIds` is a real choice: going from 'east' to
      // all branches changes it to '', and `seen` gets 'east'.
      const seen = {
        ...('roleId' in changes && { roleId }),
        ...('branchIds' in changes && { branchIds }),
      };
      const api = container.read(teamApiProvider);
      await api.change(member.id, memberValues(changes), memberValues(seen)).catch((error: unknown) => {
        // A colleague may have changed the member's rights. The form then shows the new ones, and can be saved again.
        container.refresh(teamMemberProvider(member.id));
        // Thrown again so that the form learns that saving failed. Otherwise the save would count
        // as successful and the dialog would close.
        throw error;
      });
    },
    done: () => close(true),
    failed: texts.notSaved,
  });
  return (
    <FormDialog
      title={t(texts.editMember)}
      form={form}
      testIds={{ save: 'staff-form-save', cancel: 'staff-form-cancel', message: 'staff-form-error' }}
    >
      <PersonNameField
        {...form.field('name')}
        label={t(words.name)}
        required
        maxLength={textLimits.member.name}
        testId="staff-form-name"
      />
      <PhoneField
        label={t(words.phone)}
        value={formatPhone(member.phone, { bare: true })}
        onChange={() => {}}
        disabled
        testId="staff-form-phone"
      />
      <MemberFields form={form} team={team} member={member} />
    </FormDialog>
  );
}
