import { reachesAllBranches } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { languageLabel, languageNames } from '#core/l10n/messages.ts';
import { languages } from '#core/l10n/text.ts';
import { namedOptions } from '#core/ui/fields/option.ts';
import { RadioGroup } from '#core/ui/fields/radio-group.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import type { Team, TeamMember } from '../../data/team-member.ts';
import * as texts from '../../texts.ts';
import { branchChoice, type TypedMember } from './typed-member.ts';

interface MemberFieldsProps {
  form: FormOf<TypedMember>;
  team: Team;
  /** The edited member. Their role and branches stay available even if the viewer could not assign them. */
  member?: TeamMember;
}

/** The member's role, branches and language. */
export function MemberFields({ form, team: { roles, branches }, member }: MemberFieldsProps) {
  const t = useText();
  const kept = member && branchChoice(member.branches);
  const single = namedOptions(branches);
  const everywhere = reachesAllBranches(roles.find(({ id }) => id === form.values.roleId)?.name);
  return (
    <>
      <RadioGroup
        {...form.field('roleId')}
        label={t(texts.role)}
        options={roles
          .filter(({ id, canAssign }) => canAssign || id === member?.role?.id)
          .map(({ id, name, label, description }) => ({
            value: id,
            label: t(label),
            detail: t(description) || undefined,
            testId: `staff-form-role-${name}`,
          }))}
        required
        testId="staff-form-roles"
      />
      <SelectField
        {...form.field('branchIds')}
        {...(everywhere && { value: '', disabled: true })}
        label={t(texts.branches)}
        options={[
          { value: '', label: t(texts.allBranches) },
          ...single,
          ...(kept && !single.some(({ value }) => value === kept)
            ? [{ value: kept, label: member.branches.map(({ name }) => name).join(', ') }]
            : []),
        ]}
        testId="staff-form-branch"
      />
      <SelectField
        {...form.field('locale')}
        label={t(languageLabel)}
        options={languages.map((value) => ({ value, label: t(languageNames[value]) }))}
        testId="staff-form-language"
      />
    </>
  );
}
