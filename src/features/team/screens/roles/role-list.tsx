/*
 * Offers two ways to choose a role, a list of buttons and a menu, and builds the line of facts
 * that describes one. Both choices take the same props and keep no selection of their own: the
 * caller passes in the selected role and gets the chosen one through onSelect. RoleHead uses the
 * same facts, so list and heading describe a role alike.
 */
import { mdiLockOutline } from '@mdi/js';
import { memberCount } from '#core/l10n/counts/members.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { FactLine } from '#core/ui/figures/fact-line.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import type { Role } from '../../data/roles/role.ts';
import styles from './role-list.module.css';
import * as texts from './texts.ts';

interface RoleChoiceProps {
  roles: readonly Role[];
  /**
   * Matched by id and not by identity, so an earlier copy of the same role still marks the right
   * entry.
   */
  selected: Role;
  onSelect: (role: Role) => unknown;
}

/** The list of roles beside the open one. */
export function RoleList({ roles, selected, onSelect }: RoleChoiceProps) {
  const t = useText();
  const factsOf = useRoleFacts();
  return (
    <Section title={t(texts.roles)} testId="roles-list">
      {roles.map((role) => (
        <button
          key={role.id}
          type="button"
          className={styles.role}
          aria-current={role.id === selected.id || undefined}
          onClick={() => onSelect(role)}
          data-testid={`roles-item-${role.id}`}
        >
          <span className={styles.name}>
            {role.isOwner && <Icon path={mdiLockOutline} size={18} />}
            {t(role.label)}
          </span>
          <FactLine>{factsOf(role)}</FactLine>
        </button>
      ))}
    </Section>
  );
}

/** Chooses a role in a menu, where a list does not fit. */
export function RolePicker({ roles, selected, onSelect }: RoleChoiceProps) {
  // The menu deals in ids while onSelect takes a whole role, so the id is looked up in roles. The
  // non-null assertion relies on the options being built from that same array.
  const t = useText();
  return (
    <SelectField
      label={t(texts.roles)}
      value={selected.id}
      onChange={(id) => onSelect(roles.find((role) => role.id === id)!)}
      options={roles.map(({ id, label, usersCount }) => ({
        value: id,
        label: `${t(label)} (${t(memberCount, { count: usersCount })})`,
      }))}
      testId="roles-picker"
    />
  );
}

/** Describes a role: its number of members, and whether it is a default one. */
export function useRoleFacts(): (role: Role) => string {
  // Returns a plain function so that a list can call the hook once and describe its roles inside
  // map. A custom role with 4 members gives the count for 4 joined with texts.custom.
  const t = useText();
  return ({ usersCount, isSystem }) =>
    joinFacts([t(memberCount, { count: usersCount }), t(isSystem ? texts.system : texts.custom)]);
}
