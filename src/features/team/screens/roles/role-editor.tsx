/*
 * Edits the permissions and limits of one role. The edited values live in the form that the caller
 * passes in: the controls read form.values and answer with form.change, and nothing is saved here.
 * RoleEditor decides once whether the controls are locked and hands that, with the role and the
 * form, to the parts below. Each module becomes a section of checkboxes; the 'discounts' and
 * 'cases' modules get an extra control for their limit.
 */
import { mdiShieldOutline } from '@mdi/js';
import { caseStatuses } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { Slider } from '#core/ui/fields/slider.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Icon } from '#core/ui/icon.tsx';
import { Columns } from '#core/ui/layout/columns.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { VisuallyHidden } from '#core/ui/visually-hidden.tsx';
import type { PermissionModule, Role, RoleRights } from '../../data/roles/role.ts';
import { toggled, withStatusToggled } from '../../data/roles/role-changes.ts';
import styles from './role-editor.module.css';
import { RoleHead, type RoleHeadProps } from './role-head.tsx';
import * as texts from './texts.ts';

/**
 * What the groups of controls share; RoleEditor builds it once and spreads it into each of them.
 */
interface RightsProps {
  role: Role;
  form: FormOf<RoleRights>;
  /**
   * Disables the controls but leaves their values readable.
   */
  isLocked: boolean;
}

/**
 * Extends the props of RoleHead, so RoleEditor can take out modules and form and pass the rest on
 * unchanged. A prop added to RoleHeadProps therefore reaches the heading without a change here.
 */
interface RoleEditorProps extends RoleHeadProps {
  modules: readonly PermissionModule[];
  form: FormOf<RoleRights>;
}

/** Edits a role's permissions, grouped by part of the app. */
export function RoleEditor({ modules, form, ...head }: RoleEditorProps) {
  const t = useText();
  const { role, canManage } = head;
  // The owner role is locked even for somebody who can manage roles; other roles are locked only
  // without canManage. The two notes below exclude each other: an owner role seen without
  // canManage shows just the owner note.
  const rights = { role, form, isLocked: role.isOwner || !canManage };
  return (
    <Stack gap={4} testId={`roles-matrix-${role.id}`}>
      <RoleHead {...head} />
      {role.isOwner && (
        <Note size="m" testId="roles-owner-locked">
          {t(texts.ownerLocked)}
        </Note>
      )}
      {!role.isOwner && !canManage && (
        <Note size="m" testId="roles-read-only">
          {t(texts.readOnly)}
        </Note>
      )}
      <Columns>
        {modules.map((module) => (
          <Section key={module.module} title={module.label} testId={`roles-group-${module.module}`}>
            <Permissions module={module} {...rights} />
            {module.module === 'discounts' && <HighestDiscount {...rights} />}
            {module.module === 'cases' && <AllowedStatuses {...rights} />}
          </Section>
        ))}
      </Columns>
    </Stack>
  );
}

/**
 * Shows a checkbox for each permission of one module. For the owner role they are all ticked,
 * whatever the form's set holds; for other roles the set decides.
 */
function Permissions({ module, role, form, isLocked }: RightsProps & { module: PermissionModule }) {
  const t = useText();
  // This set covers the whole role, not just this module. toggled has to receive all of it,
  // because its result replaces the set in the form; passing only this module's keys would lose
  // the others.
  const { permissions } = form.values;
  return module.permissions.map(({ key, label, description, isSensitive }) => (
    <Checkbox
      key={key}
      label={label}
      detail={description || undefined}
      checked={role.isOwner || permissions.has(key)}
      onChange={() => form.change({ permissions: toggled(permissions, key) })}
      disabled={isLocked}
      mark={
        isSensitive && (
          <span
            className={styles.sensitive}
            data-tooltip={t(texts.sensitive)}
            data-testid={`roles-sensitive-${key}`}
          >
            <Icon path={mdiShieldOutline} size={18} />
            <VisuallyHidden>, {t(texts.sensitive)}</VisuallyHidden>
          </span>
        )
      }
      testId={`roles-perm-${key}`}
    />
  ));
}

function HighestDiscount({ form, isLocked }: RightsProps) {
  const t = useText();
  const format = useFormats();
  // An absent maximum is shown as 100. Only the slider's position is held between 0 and 100, while
  // the label shows the value as it is: 120 puts the slider at 100 under a label for 120, and the
  // form keeps 120 until the slider is moved.
  const { maxDiscountPercent: percent = 100 } = form.values;
  return (
    <Slider
      label={t(texts.maxDiscount, { percent: format.percent(percent * 100) })}
      value={Math.min(Math.max(percent, 0), 100)}
      onChange={(maxDiscountPercent) => form.change({ maxDiscountPercent })}
      disabled={isLocked}
      testId="roles-discount"
    />
  );
}

function AllowedStatuses({ form, isLocked }: RightsProps) {
  const t = useText();
  // Undefined and empty differ here: without a set there is no restriction and every chip is
  // selected, while an empty set selects none. withStatusToggled is given the undefined as it is,
  // so the first click on an unrestricted role relies on it to build a set.
  const { statusTargets } = form.values;
  return (
    <FieldGroup
      label={t(texts.allowedStatuses)}
      helper={t(texts.allowedStatusesHelp)}
      testId="roles-status-targets"
    >
      {caseStatuses.all.map((status) => (
        <Chip
          key={status}
          label={t(caseStatuses.labels[status])}
          selected={statusTargets?.has(status) ?? true}
          onToggle={() => form.change({ statusTargets: withStatusToggled(statusTargets, status) })}
          disabled={isLocked}
          testId={`roles-status-${status}`}
        />
      ))}
    </FieldGroup>
  );
}
