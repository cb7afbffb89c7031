/*
 * Draws the fields that the invitation and the edit form have in common: role, branches and
 * language. The choices are limited to what the viewer can give, and extended by what the edited
 * member already has, so that the present value can always be shown. A select has a single value,
 * so several branches are one option, whose value is their ids joined by `branchChoice`.
 */
import { reachesAllBranches } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { languageLabel, languageNames } from '#core/l10n/messages.ts';
import { languages } from '#core/l10n/text.ts';
import { useWatch } from '#core/providers/react.tsx';
import { viewerProvider } from '#core/shop/viewer.ts';
import { namedOptions } from '#core/ui/fields/option.ts';
import { RadioGroup } from '#core/ui/fields/radio-group.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import type { Team, TeamMember } from '../../data/team-member.ts';
import * as texts from '../../texts.ts';
import { branchChoice, branchesToGive, type TypedMember } from './typed-member.ts';

interface MemberFieldsProps {
  form: FormOf<TypedMember>;
  team: Team;
  /** The edited member. Their role and branches stay available even if the viewer could not assign them. */
  member?: TeamMember;
}

/** The member's role, branches and language. */
export function MemberFields({ form, team, member }: MemberFieldsProps) {
  const t = useText();
  const { roles } = team;
  const { branchIds: own = [] } = useWatch(viewerProvider) ?? {};
  // A viewer who works only in 'east' is offered that branch alone. The option for all branches,
  // with the value '', is there only for viewers without such a limit.
  const offered = [
    ...(own.length === 0 ? [{ value: '', label: t(texts.allBranches) }] : []),
    ...namedOptions(branchesToGive(team, own)),
  ];
  // A member of 'centre' and 'east' gets the value 'centre east', which is not among the single
  // branches offered and is therefore added as an option. If the value is offered already, this
  // one is left out, so that it does not appear twice.
  const kept = member && {
    value: branchChoice(member.branches),
    label: member.branches.map(({ name }) => name).join(', ') || t(texts.allBranches),
  };
  // Undefined is passed on until a role is chosen. For a role that reaches all branches, the
  // select shows '' and is disabled, but the form's own value stays, and shows again if another
  // role is picked.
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
        options={kept && !offered.some(({ value }) => value === kept.value) ? [...offered, kept] : offered}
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
