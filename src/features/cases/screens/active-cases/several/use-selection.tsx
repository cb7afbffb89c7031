/*
 * Keeps the ids of the repairs picked in the table and returns what the table needs at each stage.
 * Without the right to move, or outside the table, the result is empty. Otherwise it starts as one
 * menu entry, whose press turns selecting on; from then on it is the list handlers and a bar that
 * moves or cancels.
 */
import { mdiCheckboxMultipleMarkedOutline } from '@mdi/js';
import { useState } from 'react';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { select } from '#core/l10n/messages.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { selectedRows } from '#core/ui/list/selection.ts';
import type { CaseSummary } from '../../../data/case-summary.ts';
import { openMoveSeveral } from './move-several-dialog.tsx';
import { SelectionBar } from './selection-bar.tsx';

/** What the table needs to select several repairs and move them. Empty for members who may not move any. */
export function useSelection(repairs: readonly CaseSummary[], isTable: boolean) {
  const t = useText();
  const container = useContainer();
  const mayMove = useWatch(currentPermissionsProvider).has('cases.change_status');
  // Undefined means that nobody is selecting. An empty set means that selecting has begun with
  // nothing picked yet.
  const [selection, setSelection] = useState<ReadonlySet<string>>();
  if (!mayMove || !isTable) return {};
  if (!selection) {
    const start = {
      label: t(select),
      icon: mdiCheckboxMultipleMarkedOutline,
      onPress: () => setSelection(new Set()),
      testId: 'cases-select',
    };
    return { overflow: [start] };
  }

  const selected = selectedRows(repairs, ({ id }) => id, selection);
  function toggle({ id }: CaseSummary) {
    // A copy, because React ignores a state that is the same object. `delete` answers false for an
    // absent id: with a and b picked, toggling b leaves a, and toggling c gives a, b and c.
    const next = new Set(selection);
    if (!next.delete(id)) next.add(id);
    setSelection(next);
  }
  async function move() {
    // A falsy answer from the dialog keeps the picks as they were.
    if (await openMoveSeveral(container, selected)) setSelection(undefined);
  }
  return {
    list: { selection, onSelect: setSelection, onOpen: toggle, onShow: toggle, onMenu: undefined },
    bar: <SelectionBar count={selected.length} onMove={move} onCancel={() => setSelection(undefined)} />,
  };
}
