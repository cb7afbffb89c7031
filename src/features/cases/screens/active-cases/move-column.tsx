import { mdiSwapHorizontal } from '@mdi/js';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { RowButton } from '#core/ui/list/row-button.tsx';
import { type CaseSummary, caseDisplayReference } from '../../data/case-summary.ts';
import { caseMovesProvider } from '../../data/workflow/case-moves.ts';
import { askWhereToMove } from '../moves/move-case.tsx';
import { moveTitle } from '../moves/texts.ts';
import { moveTo } from './texts.ts';

/** A button in each row of the table that moves the repair on, for members who may. */
export const moveColumn: Column<CaseSummary> = {
  key: 'action',
  title: moveTo,
  hideTitle: true,
  value: (repair) => <MoveButton repair={repair} />,
  width: 56,
  // On a tablet, the row's menu offers the same.
  desktopOnly: true,
};

function MoveButton({ repair }: { repair: CaseSummary }) {
  const t = useText();
  const container = useContainer();
  if (!useWatch(caseMovesProvider).leadFrom(repair.status)) return null;
  return (
    <RowButton
      label={t(moveTitle, { reference: isolate(caseDisplayReference(repair)) })}
      icon={mdiSwapHorizontal}
      onPress={() => askWhereToMove(container, repair)}
      testId={`case-move-${repair.id}`}
    />
  );
}
