/*
 * Draws one column of the board, with its count and total in the head and a card for each loaded
 * repair. The dragged repair is held above the columns: a card reports it through `onDrag`, and
 * each column gets it back as `dragged` to tell whether it may land there. A drop calls `onMove`
 * with the column's status, while the button on a card calls `onAskMove`, so a repair can be moved
 * without dragging. What is allowed comes from `caseMovesProvider` in both cases.
 */
import { mdiDotsVertical } from '@mdi/js';
import { type DragEvent, memo, useState } from 'react';
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { sumOf } from '#core/data/group-by.ts';
import { statusRepairCount } from '#core/l10n/counts/repairs.ts';
import { errorTexts } from '#core/l10n/error-texts.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { useSettling } from '#core/ui/actions/settling.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { CardButton } from '../../components/card-button.tsx';
import { CaseCard } from '../../components/case-card.tsx';
import { statusTones } from '../../components/case-status-badge.tsx';
import { type CaseSummary, caseDisplayReference } from '../../data/case-summary.ts';
import type { BoardCount } from '../../data/lists/board-counts.ts';
import { caseMovesProvider } from '../../data/workflow/case-moves.ts';
import { moveTitle } from '../moves/texts.ts';
import { transitionBlockedMessage } from '../moves/transition-blocked-message.ts';
import styles from './case-board.module.css';

/** The repairs of a board, and what happens when somebody opens or moves one. */
export interface BoardRepairs {
  repairs: readonly CaseSummary[];
  /** Counts them all. Of a long list only the first `repairs` are shown. */
  counts: readonly BoardCount[];
  showAll: (() => void) | undefined;
  now: number;
  onOpen: (repair: CaseSummary) => void;
  /**
   * `at` is where the pointer was, in coordinates of the window, for a menu that opens by right
   * click.
   */
  onMenu: (repair: CaseSummary, at?: { x: number; y: number }) => void;
  /** Absent for members who may not change a status. */
  onMove?: ((repair: CaseSummary, to: CaseStatus) => void) | undefined;
  onAskMove?: ((repair: CaseSummary) => void) | undefined;
}

interface BoardColumnProps extends BoardRepairs {
  status: CaseStatus;
  /** The repair that is being dragged, from this or another column. */
  dragged: CaseSummary | undefined;
  /**
   * Gets undefined when the drag ends, whether or not the repair was dropped on a column.
   */
  onDrag: (repair: CaseSummary | undefined) => void;
}

/** The repairs of one status. It shows whether the dragged repair can be dropped here. */
export function BoardColumn(column: BoardColumnProps) {
  // What remains in `props` is what every card needs: `now`, `onOpen`, `onMenu` and `onAskMove`.
  const { status, repairs, counts, showAll, dragged, onDrag, onMove, ...props } = column;
  const t = useText();
  const [hovered, setHovered] = useState(false);
  const moves = useWatch(caseMovesProvider);
  // The joined ids change when a card comes, goes or changes its place, but not when only its
  // content changes.
  const cards = useSettling<HTMLUListElement>(repairs.map(({ id }) => id).join());
  // A repair over its own column is no candidate, so that column shows neither that it accepts nor
  // that it refuses.
  const candidate = hovered && dragged && dragged.status !== status ? dragged : undefined;
  const accepts = candidate !== undefined && moves.allows(candidate.status, status);
  // Undefined if nothing is over the column, false if the repair may land, otherwise the text that
  // takes the place of the total. If no message explains these two statuses, the general one about
  // missing permission is used.
  const refusal =
    candidate &&
    !accepts &&
    (transitionBlockedMessage(t, candidate.status, status) ?? t(errorTexts['errors.forbidden']));
  // Summed from the counts and not from the cards, because a long list is only partly loaded. With
  // 48 of 60 repairs loaded, the head still says 60.
  const total = sumOf(counts, ({ agreedTotal }) => agreedTotal);
  const count = sumOf(counts, (counted) => counted.count);

  function over(event: DragEvent) {
    setHovered(true);
    // Browsers refuse a drop unless `dragover` is cancelled. Doing so only for an allowed move is
    // what keeps `drop` from being called for the others, so `drop` does not check again.
    if (dragged && moves.allows(dragged.status, status)) event.preventDefault();
  }
  function drop() {
    // No `dragleave` follows a drop, so without this the column would still count as hovered at
    // the next drag.
    setHovered(false);
    if (dragged) onMove?.(dragged, status);
  }

  return (
    <section
      className={[styles.column, accepts && styles.accepts, refusal && styles.refuses]
        .filter(Boolean)
        .join(' ')}
      style={{
        '--column-color': `var(--status-${statusTones[status].replace(/[A-Z]/g, (c) => `-${c.toLowerCase()}`)}-accent)`,
      }}
      onDragOver={over}
      onDragLeave={(event) => !event.currentTarget.contains(event.relatedTarget as Node) && setHovered(false)}
      onDrop={drop}
      aria-label={t(statusRepairCount, { status: t(caseStatuses.labels[status]), count })}
      data-testid={`board-column-${status}`}
    >
      <div className={styles.bar} />
      <header className={styles.head}>
        {/* The column is called by the same already. */}
        <span className={styles.title} aria-hidden="true">
          <span>{t(caseStatuses.labels[status])}</span>
          <span>{count}</span>
        </span>
        {refusal ? (
          <span className={styles.refusal} data-testid={`board-refused-${status}`}>
            {refusal}
          </span>
        ) : (
          <MoneyText amount={total} />
        )}
      </header>
      <ul ref={cards} className={styles.cards}>
        {repairs.map((repair) => (
          <BoardCard
            key={repair.id}
            {...props}
            repair={repair}
            lifted={dragged?.id === repair.id}
            onLift={onMove && onDrag}
          />
        ))}
      </ul>
      <Rest of={{ data: repairs, count, showMore: showAll }} testId={`board-more-${status}`} />
    </section>
  );
}

type BoardCardProps = Pick<BoardRepairs, 'now' | 'onOpen' | 'onMenu' | 'onAskMove'> & {
  repair: CaseSummary;
  lifted: boolean;
  /**
   * Undefined if the member may not move repairs, which also makes the card not draggable.
   */
  onLift: ((repair: CaseSummary | undefined) => void) | undefined;
};

/**
 * Dragging and hovering render the columns again and again. Thanks to `memo`, cards whose props
 * stay the same are skipped, which works only while the handlers passed down keep their identity.
 */
const BoardCard = memo(function BoardCard({
  repair,
  now,
  lifted,
  onLift,
  onOpen,
  onMenu,
  onAskMove,
}: BoardCardProps) {
  const t = useText();
  // The button needs both a status that leads somewhere and a member who may move the repair.
  // Dragging depends on `onLift` alone, and the column then tells what is refused.
  const isMovable = useWatch(caseMovesProvider).leadFrom(repair.status) && onAskMove !== undefined;
  const className = [styles.card, lifted && styles.lifted, isMovable && styles.movable];
  return (
    <li
      className={className.filter(Boolean).join(' ')}
      draggable={onLift !== undefined}
      onDragStart={() => onLift?.(repair)}
      onDragEnd={() => onLift?.(undefined)}
      onContextMenu={(event) => {
        // Keeps the browser's own menu from opening over the one for the repair.
        event.preventDefault();
        onMenu(repair, { x: event.clientX, y: event.clientY });
      }}
    >
      <CardButton onPress={() => onOpen(repair)} testId={`case-${repair.id}`}>
        <CaseCard repair={repair} now={now} inColumn />
      </CardButton>
      {isMovable && (
        <span className={styles.menu}>
          <IconButton
            label={t(moveTitle, { reference: isolate(caseDisplayReference(repair)) })}
            icon={mdiDotsVertical}
            size="s"
            onPress={() => onAskMove(repair)}
            testId={`case-menu-${repair.id}`}
          />
        </span>
      )}
    </li>
  );
});
