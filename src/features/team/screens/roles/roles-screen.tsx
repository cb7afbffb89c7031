/*
 * Shows the shop's roles in a list or picker, with an editor for the one that is open. The outer
 * component handles loading and failure and hands over once there is a role to show. In the inner
 * one, the open role feeds a single form that the editor, the save bar and the change count share,
 * and saving goes through a review dialog. Since that form holds the edits of one role at a time,
 * opening or creating another role first passes through `leave`.
 */
import { mdiPlus } from '@mdi/js';
import { useState } from 'react';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { changeCount } from '#core/l10n/counts/changes.ts';
import { appliesToMembers } from '#core/l10n/counts/members.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { OnlineErrorView } from '#core/ui/feedback/online-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { SaveBar } from '#core/ui/form/save-bar.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { confirmLeaving } from '#core/ui/form/use-leave-guard.ts';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import { Page } from '#core/ui/page/page.tsx';
import type { Role } from '../../data/roles/role.ts';
import { changesOfRights } from '../../data/roles/role-changes.ts';
import { type RolesCatalogue, rolesCatalogueProvider } from '../../data/roles/roles-api.ts';
import * as words from '../../texts.ts';
import { createRole } from './new-role-dialog.tsx';
import { reviewRole } from './review-dialog.tsx';
import { RoleEditor } from './role-editor.tsx';
import { RoleList, RolePicker } from './role-list.tsx';
import styles from './roles-screen.module.css';
import * as texts from './texts.ts';

/** Shows and edits the rights of the shop's roles, one at a time. */
export function RolesScreen() {
  const t = useText();
  const container = useContainer();
  const catalogue = useWatch(rolesCatalogueProvider);
  // Data is checked before the status, so roles that are still available stay on screen even when
  // the status is an error. The length check is also what allows `roles[0]!` in `Roles`.
  if (catalogue.data && catalogue.data.roles.length > 0) return <Roles catalogue={catalogue.data} />;
  return (
    <Page title={t(words.rolesAndPermissions)}>
      {catalogue.status === 'error' ? (
        <OnlineErrorView
          error={catalogue.error}
          title={t(texts.rolesNotLoaded)}
          offline={t(words.rolesNeedServer)}
          onRetry={() => container.refresh(rolesCatalogueProvider)}
          name="roles"
        />
      ) : (
        <Skeleton variant="list" count={6} padding={0} testId="roles-loading" />
      )}
    </Page>
  );
}

function Roles({ catalogue: { roles: known, modules } }: { catalogue: RolesCatalogue }) {
  const t = useText();
  const container = useContainer();
  const isPhone = useFormFactor() === 'phone';
  const canManage = useWatch(currentPermissionsProvider).has('roles.manage');
  // Holds the whole role and not just its id, so that a role just created can be shown while the
  // catalogue lacks it. For the same reason it is cleared after a deletion: a deleted role kept
  // here would be appended to the list again once the catalogue no longer has it.
  const [selected, setSelected] = useState<Role>();
  // A new role is shown before the list has been loaded again.
  const roles = selected && !known.some(({ id }) => id === selected.id) ? [...known, selected] : known;
  // Looked up by id, so the catalogue's copy replaces the one in the state as soon as it has the
  // role. Without a selection, the first role that is not the owner's opens: the second of Owner,
  // Seller, Technician.
  const role =
    roles.find(({ id }) => id === selected?.id) ?? roles.find(({ isOwner }) => !isOwner) ?? roles[0]!;
  const form = useForm(role.rights, {
    of: role.id,
    // The role goes to the review with `before` as its rights, so the old and the new rights both
    // come from the form's save call.
    save: (rights, { before }) =>
      reviewRole(container, { role: { ...role, rights: before }, rights, modules }),
  });
  // Worked out again on each render from the role's rights and the form's current values, which
  // keeps the count in the save bar in step with the editor.
  const changes = changesOfRights(role.rights, form.values);

  /** Asks about unsaved changes before another role is opened. */
  async function leave(): Promise<boolean> {
    // A form without changes is left without a question. If the member declines, the edits stay
    // and the caller has to stop.
    if (form.dirty && !(await confirmLeaving(container, texts.changesWillBeLost))) return false;
    form.discard();
    return true;
  }

  async function select(other: Role): Promise<void> {
    // Picking the role that is already open does nothing, so its edits are neither questioned nor
    // discarded.
    if (other.id !== role.id && (await leave())) setSelected(other);
  }

  async function create(source?: Role): Promise<void> {
    // Runs before the dialog opens, so a duplicate starts from the role as passed in, without
    // unsaved edits. If the dialog returns no role, the selection stays.
    if (!(await leave())) return;
    const created = await createRole(container, source);
    if (created) setSelected(created);
  }

  return (
    <Page
      title={t(words.rolesAndPermissions)}
      primary={
        canManage
          ? { label: t(texts.newRole), icon: mdiPlus, onPress: () => create(), testId: 'roles-new' }
          : undefined
      }
      footer={
        <SaveBar
          form={form}
          message={joinFacts([
            t(changeCount, { count: changes.count }),
            t(appliesToMembers, { count: role.usersCount }),
          ])}
          lossMessage={texts.changesWillBeLost}
        />
      }
    >
      <div className={isPhone ? styles.stacked : styles.panes}>
        {isPhone ? (
          <RolePicker roles={roles} selected={role} onSelect={select} />
        ) : (
          <div className={styles.list}>
            <RoleList roles={roles} selected={role} onSelect={select} />
          </div>
        )}
        <RoleEditor
          role={role}
          roles={roles}
          modules={modules}
          form={form}
          canManage={canManage}
          onDuplicate={() => create(role)}
          onReset={form.discard}
          onDeleted={() => setSelected(undefined)}
        />
      </div>
    </Page>
  );
}
