/*
 * Offers to reopen a closed repair, in a table column and as a button that the cards use on their
 * own. `ReopenButton` checks the repair and the member's permissions, then opens a dialog.
 * Pressing it changes nothing by itself.
 */
import { mdiReplay } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { RowButton } from '#core/ui/list/row-button.tsx';
import type { CaseSummary } from '../../data/case-summary.ts';
import { mayReopen } from '../../data/workflow/case-moves.ts';
import { reopen } from '../../texts.ts';
import { openReopen } from '../moves/reopen/reopen-dialog.tsx';

/** A button in each row that reopens the repair, for members who may. */
export const reopenColumn: Column<CaseSummary> = {
  key: 'action',
  title: reopen,
  hideTitle: true,
  // The cell is a component of its own because the button uses hooks, which a plain `value`
  // function could not call.
  value: (repair) => <ReopenButton repair={repair} />,
  width: 56,
  // On a tablet, the row's menu offers the same.
  desktopOnly: true,
};

export function ReopenButton({ repair }: { repair: CaseSummary }) {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  // The answer depends on the repair too, so one row may have the button and the next one not.
  if (!mayReopen(repair, permissions)) return null;
  return (
    <RowButton
      label={t(reopen)}
      icon={mdiReplay}
      onPress={() => openReopen(container, repair)}
      testId={`history-reopen-${repair.id}`}
    />
  );
}
