/*
 * Shows a role's name and facts, with buttons that act on the role as a whole. They appear only
 * for somebody who can manage roles, and not on the owner role. A system role can be reset and
 * another one deleted, while both can be duplicated. Resetting is done here, deletion is left to
 * deleteRole and duplication to the caller, who follows the outcome through the callbacks.
 */
import { mdiContentCopy, mdiDeleteOutline, mdiUndo } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { deleteLabel, duplicate } from '#core/l10n/messages.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import type { Role } from '../../data/roles/role.ts';
import { rolesApiProvider, rolesCatalogueProvider } from '../../data/roles/roles-api.ts';
import { deleteRole } from './delete-role-dialog.tsx';
import styles from './role-head.module.css';
import { useRoleFacts } from './role-list.tsx';
import * as texts from './texts.ts';

export interface RoleHeadProps {
  role: Role;
  /** The other roles, which its members could get. */
  roles: readonly Role[];
  /**
   * Without it the row of buttons is not rendered at all.
   */
  canManage: boolean;
  /**
   * Only passes on the press; making the copy is up to the caller.
   */
  onDuplicate: () => unknown;
  /** Resets the role to its original rights, and drops unsaved changes. */
  onReset: () => unknown;
  /**
   * Called only after deleteRole has resolved to true, so a cancelled dialog does not trigger it.
   */
  onDeleted: () => unknown;
}

/** The name of a role, and actions on the whole role. */
export function RoleHead({ role, roles, canManage, onDuplicate, onReset, onDeleted }: RoleHeadProps) {
  const t = useText();
  const container = useContainer();
  const reset = useAction(
    async () => {
      const question = {
        title: t(texts.resetToDefault),
        message: t(texts.resetExplained),
        confirmLabel: t(texts.resetToDefault),
      };
      // Returning here ends the action without an error, and unsaved changes stay because onReset
      // has not run.
      if (!(await confirmDanger(container, question))) return;
      // Has to come before onReset: if the API rejects, the lines after it are skipped and the
      // user's unsaved changes survive.
      await container.read(rolesApiProvider).reset(role.id);
      onReset();
      container.refresh(rolesCatalogueProvider);
      showSnack(container, t(texts.roleSaved));
    },
    undefined,
    { failed: texts.notSaved },
  );
  // Spread before a button's own props, so the 'danger' intent of the delete button overrides the
  // 'neutral' given here. Spreading it last would undo that.
  const button = { size: 'm', variant: 'outline', intent: 'neutral' } as const;
  return (
    <header className={styles.head}>
      <div>
        <h2 className={styles.name}>{t(role.label)}</h2>
        <Note>{useRoleFacts()(role)}</Note>
      </div>
      {canManage && !role.isOwner && (
        <Row>
          <IntentButton
            {...button}
            label={t(duplicate)}
            icon={mdiContentCopy}
            onPress={onDuplicate}
            testId="roles-duplicate"
          />
          {role.isSystem ? (
            <IntentButton
              {...button}
              label={t(texts.resetToDefault)}
              icon={mdiUndo}
              loading={reset.busy}
              onPress={reset.run}
              testId="roles-reset"
            />
          ) : (
            <IntentButton
              {...button}
              label={t(deleteLabel)}
              icon={mdiDeleteOutline}
              intent="danger"
              onPress={async () => (await deleteRole(container, role, roles)) && onDeleted()}
              testId="roles-delete"
            />
          )}
        </Row>
      )}
    </header>
  );
}
