/*
 * Shows what saving a role would change, and saves it on confirmation. reviewRole opens the dialog
 * with the role as it was and the edited rights; changesOfRights compares the two, and the result
 * is listed as permissions added, permissions removed and limits changed. Confirming calls the API
 * and closes with true, after which reviewRole refreshes the role catalogue and shows a snack. If
 * saving fails, a banner in the dialog gives the reason.
 */
import { mdiContentSaveOutline } from '@mdi/js';
import { refusedFields } from '#core/api/refused-fields.ts';
import { appliesToMembers } from '#core/l10n/counts/members.ts';
import { useText } from '#core/l10n/language.ts';
import { confirm } from '#core/l10n/messages.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import type { PermissionModule, Role, RoleRights } from '../../data/roles/role.ts';
import { changesOfRights } from '../../data/roles/role-changes.ts';
import { rolesApiProvider, rolesCatalogueProvider } from '../../data/roles/roles-api.ts';
import styles from './review-dialog.module.css';
import * as texts from './texts.ts';

interface Reviewed {
  /** The role before the changes. */
  readonly role: Role;
  /**
   * The edited rights, compared with role.rights for display and sent to the API on confirmation.
   */
  readonly rights: RoleRights;
  /**
   * Supplies only the labels of the permissions; the comparison does not use it.
   */
  readonly modules: readonly PermissionModule[];
}

/** Shows the changes of a role before they are saved. Resolves to false if they were not saved. */
export async function reviewRole(container: Container, reviewed: Reviewed): Promise<boolean> {
  const dialog = <ReviewDialog {...reviewed} />;
  // Leaving the dialog without saving ends here, so the catalogue is not refreshed and the caller
  // learns from false that the changes are still unsaved.
  if (!(await showModal<boolean>(container, dialog, { size: 's' }))) return false;
  container.refresh(rolesCatalogueProvider);
  showSnack(container, container.read(screenTextProvider)(texts.roleSaved));
  return true;
}

function ReviewDialog({ role, rights, modules }: Reviewed) {
  const t = useText();
  const format = useFormats();
  const api = useContainer().read(rolesApiProvider);
  const close = useClose<boolean>();
  const saving = useAction(
    () => api.save(role, rights),
    () => close(true),
    { showsError: true, failed: texts.notSaved },
  );
  // discount and statuses merely tell that a limit changed. The new discount is then read from
  // rights, and a change of statuses gets one general line that does not name them.
  const { added, removed, discount, statuses } = changesOfRights(role.rights, rights);
  // Flattens the modules into one lookup from permission key to label, since added and removed
  // hold bare keys that do not tell their module.
  const labels = new Map(
    modules.flatMap(({ permissions }) => permissions.map(({ key, label }) => [key, label])),
  );
  // A key that no module lists is shown as it stands instead of being dropped, so the change
  // remains visible in the review.
  const named = (keys: readonly string[]) => keys.map((key) => labels.get(key) ?? key);
  // An absent maximum counts as 100, the same default as in the role editor, so removing the limit
  // reads as 100 and not as a blank. The value is multiplied by 100 for format.percent: 15 is
  // passed as 1500.
  const { maxDiscountPercent: percent = 100 } = rights;
  // Takes the first message among the refused fields, which the banner prefers to the general one
  // because it is more specific. Without refused fields the fallback to an empty array leaves
  // refusal undefined, and saving.message is shown.
  const [refusal] = refusedFields(saving.error)?.values() ?? [];
  return (
    <ModalScaffold
      title={t(texts.reviewChanges)}
      primaryLabel={t(confirm)}
      primaryIcon={mdiContentSaveOutline}
      onPrimary={saving.run}
      busy={saving.busy}
      staysWhile={saving.isRunning}
      message={
        saving.message !== undefined && (
          <Banner tone="danger" message={refusal ?? saving.message} testId="roles-review-error" />
        )
      }
      testIds={{ primary: 'roles-review-confirm', cancel: 'roles-review-cancel' }}
    >
      <Stack gap={4} testId="roles-review">
        <p>{t(appliesToMembers, { count: role.usersCount })}</p>
        <Changes title={t(texts.permissionsAdded)} lines={named(added)} testId="roles-review-added" />
        <Changes title={t(texts.permissionsRemoved)} lines={named(removed)} testId="roles-review-removed" />
        <Changes
          title={t(texts.limitsChanged)}
          lines={[
            ...(discount ? [t(texts.maxDiscount, { percent: format.percent(percent * 100) })] : []),
            ...(statuses ? [t(texts.allowedStatuses)] : []),
          ]}
          testId="roles-review-attributes"
        />
      </Stack>
    </ModalScaffold>
  );
}

/**
 * Returns null for an empty list, so a review that only adds permissions shows one heading, not
 * three.
 */
function Changes({ title, lines, testId }: { title: string; lines: readonly string[]; testId: string }) {
  if (lines.length === 0) return null;
  return (
    <Section title={title} open testId={testId}>
      <ul className={styles.lines}>
        {lines.map((line) => (
          <li key={line}>{line}</li>
        ))}
      </ul>
    </Section>
  );
}
