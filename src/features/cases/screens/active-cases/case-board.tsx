import { useEffect, useState } from 'react';
import { casePriorities, openStatuses } from '#core/codes/cases.ts';
import { sumOf } from '#core/data/group-by.ts';
import { useText } from '#core/l10n/language.ts';
import type { Translate } from '#core/l10n/text.ts';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import type { CaseSummary } from '../../data/case-summary.ts';
import type { BoardCount } from '../../data/lists/board-counts.ts';
import { BoardColumn, type BoardRepairs } from './board-column.tsx';
import { type BoardLane, caseBoardLanes } from './board-lanes.ts';
import styles from './case-board.module.css';
import { StatusTabs } from './status-tabs.tsx';
import { board as boardLabel, unassigned } from './texts.ts';

interface CaseBoardProps extends BoardRepairs {
  divide: 'none' | 'technician' | 'priority';
}

/**
 * The open repairs as a board, with a column for each status. Dragging a card changes its status. On a phone, each
 * status is a tab.
 */
export function CaseBoard({ divide, ...board }: CaseBoardProps) {
  const t = useText();
  const [dragged, setDragged] = useState<CaseSummary>();
  useEffect(stayOnSwipe, []);
  if (useFormFactor() === 'phone') return <StatusTabs {...board} />;
  const shownLanes = caseBoardLanes(board.repairs, divide);
  return (
    <section className={styles.board} aria-label={t(boardLabel)} data-testid="case-board">
      {caseBoardLanes(board.counts, divide).map((lane) => {
        const shown = shownLanes.find(({ key }) => key === lane.key)?.repairs ?? [];
        const columns = (
          <div key={lane.key} className={styles.columns}>
            {openStatuses.map((status) => (
              <BoardColumn
                key={status}
                {...board}
                status={status}
                repairs={shown.filter((repair) => repair.status === status)}
                counts={lane.repairs.filter((counted) => counted.status === status)}
                dragged={dragged}
                onDrag={setDragged}
              />
            ))}
          </div>
        );
        if (divide === 'none') return columns;
        return (
          <section key={lane.key} className={styles.lane} data-testid={`board-lane-${lane.key}`}>
            <h2 className={styles.laneTitle}>
              {laneName(lane, t)} · {sumOf(lane.repairs, ({ count }) => count)}
            </h2>
            {columns}
          </section>
        );
      })}
    </section>
  );
}

/** Whoever swipes on past the first column would go back to the last page. Browsers ask only the root whether they may. */
function stayOnSwipe(): () => void {
  const { style } = document.documentElement;
  style.overscrollBehaviorX = 'none';
  return () => style.removeProperty('overscroll-behavior-x');
}

function laneName({ key, name }: BoardLane<BoardCount>, t: Translate): string {
  if (key === 'unassigned') return t(unassigned);
  return key === 'urgent' || key === 'normal' ? t(casePriorities.labels[key]) : (name ?? '');
}
