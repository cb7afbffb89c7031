import { mdiDotsVertical } from '@mdi/js';
import { type DragEvent, memo, useState } from 'react';
import { type CaseStatus, casePriorities, caseStatuses, openStatuses } from '#core/codes/cases.ts';
import { repairCountOrNone } from '#core/l10n/counts/repairs.ts';
import { useText } from '#core/l10n/language.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useLongPress } from '#core/ui/actions/use-long-press.ts';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import { Tabs } from '#core/ui/layout/tabs.tsx';
import type { CaseSummary } from '../../data/case-summary.ts';
import { hasMoves, isMoveOffered, transitionBlockedMessage } from '../../moves/case-move.ts';
import { CaseCard } from '../../parts/case-card.tsx';
import { statusTones } from '../../parts/case-status-badge.tsx';
import { rowActions, unassigned } from '../../texts.ts';
import { type BoardLane, caseBoardLanes } from './board-lanes.ts';
import styles from './case-board.module.css';

export interface CaseBoardProps {
  repairs: readonly CaseSummary[];
  divide: 'none' | 'technician' | 'priority';
  now: number;
  onOpen: (repair: CaseSummary) => void;
  onMenu: (repair: CaseSummary, at?: { x: number; y: number }) => void;
  /** Absent for those who may not change a status. */
  onMove?: ((repair: CaseSummary, to: CaseStatus) => void) | undefined;
  onAskMove?: ((repair: CaseSummary) => void) | undefined;
}

/** The open repairs in a column for each status; a card moves by being dragged. On a phone each status is a tab. */
export function CaseBoard(props: CaseBoardProps) {
  const t = useText();
  const [dragged, setDragged] = useState<CaseSummary>();
  if (useFormFactor() === 'phone') return <StatusTabs {...props} />;
  const drag = { dragged, setDragged };
  const lanes = caseBoardLanes(props.repairs, props.divide);
  return (
    <div className={styles.board} data-testid="case-board">
      {lanes.map((lane) =>
        props.divide === 'none' ? (
          <Columns key={lane.key} {...props} {...drag} repairs={lane.repairs} />
        ) : (
          <section key={lane.key} className={styles.lane} data-testid={`board-lane-${lane.key}`}>
            <h2 className={styles.laneTitle}>
              {laneName(lane, t)} · {lane.repairs.length}
            </h2>
            <Columns {...props} {...drag} repairs={lane.repairs} />
          </section>
        ),
      )}
    </div>
  );
}

interface Drag {
  dragged: CaseSummary | undefined;
  setDragged: (repair: CaseSummary | undefined) => void;
}

function Columns({ repairs, ...props }: CaseBoardProps & Drag) {
  return (
    <div className={styles.columns}>
      {openStatuses.map((status) => (
        <Column
          key={status}
          {...props}
          status={status}
          repairs={repairs.filter((repair) => repair.status === status)}
        />
      ))}
    </div>
  );
}

function Column({
  status,
  repairs,
  dragged,
  setDragged,
  onMove,
  ...props
}: CaseBoardProps & Drag & { status: CaseStatus }) {
  const t = useText();
  const [hovered, setHovered] = useState(false);
  const candidate = hovered && dragged && dragged.status !== status ? dragged : undefined;
  const accepts = candidate !== undefined && isMoveOffered(candidate.status, status);
  const refusal = candidate && !accepts && transitionBlockedMessage(t, candidate.status, status);
  const total = repairs.reduce((sum, { agreedTotal }) => sum + agreedTotal, 0);

  function over(event: DragEvent) {
    setHovered(true);
    if (dragged && isMoveOffered(dragged.status, status)) event.preventDefault();
  }
  function drop() {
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
      aria-label={`${t(caseStatuses.labels[status])}: ${t(repairCountOrNone, { count: repairs.length })}`}
      data-testid={`board-column-${status}`}
    >
      <div className={styles.bar} />
      <header className={styles.head}>
        <span className={styles.title}>
          <span>{t(caseStatuses.labels[status])}</span>
          <span>{repairs.length}</span>
        </span>
        {refusal ? (
          <span className={styles.refusal} data-testid={`board-refused-${status}`}>
            {refusal}
          </span>
        ) : (
          <MoneyText amount={total} />
        )}
      </header>
      <ul className={styles.cards}>
        {repairs.map((repair) => (
          <BoardCard
            key={repair.id}
            {...props}
            repair={repair}
            lifted={dragged?.id === repair.id}
            onLift={onMove && setDragged}
          />
        ))}
      </ul>
    </section>
  );
}

type BoardCardProps = Pick<CaseBoardProps, 'now' | 'onOpen' | 'onMenu' | 'onAskMove'> & {
  repair: CaseSummary;
  lifted: boolean;
  onLift: ((repair: CaseSummary | undefined) => void) | undefined;
};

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
  return (
    <li
      className={lifted ? `${styles.card} ${styles.lifted}` : styles.card}
      draggable={onLift !== undefined}
      onDragStart={() => onLift?.(repair)}
      onDragEnd={() => onLift?.(undefined)}
      onContextMenu={(event) => {
        event.preventDefault();
        onMenu(repair, { x: event.clientX, y: event.clientY });
      }}
    >
      <button
        type="button"
        className={styles.open}
        onClick={() => onOpen(repair)}
        data-testid={`case-${repair.id}`}
      >
        <CaseCard repair={repair} now={now} inColumn />
      </button>
      {onAskMove && hasMoves(repair.status) && (
        <span className={styles.menu}>
          <IntentButton
            label={t(rowActions.move)}
            icon={mdiDotsVertical}
            iconOnly
            size="s"
            intent="neutral"
            variant="transparent"
            onPress={() => onAskMove(repair)}
            testId={`case-menu-${repair.id}`}
          />
        </span>
      )}
    </li>
  );
});

function StatusTabs({ repairs, now, onOpen, onMenu }: CaseBoardProps) {
  const t = useText();
  const tabs = openStatuses.map((status) => {
    const own = repairs.filter((repair) => repair.status === status);
    return {
      id: status,
      label: `${t(caseStatuses.labels[status])} (${own.length})`,
      testId: `case-board-tab-${status}`,
      content: (
        <ul className={`${styles.cards} ${styles.phone}`} data-testid={`case-board-list-${status}`}>
          {own.map((repair) => (
            <TabCard key={repair.id} {...{ repair, now, onOpen, onMenu }} />
          ))}
        </ul>
      ),
    };
  });
  return <Tabs tabs={tabs} testId="case-board-tabs" />;
}

function TabCard({
  repair,
  now,
  onOpen,
  onMenu,
}: Pick<CaseBoardProps, 'now' | 'onOpen' | 'onMenu'> & { repair: CaseSummary }) {
  const longPress = useLongPress(() => onMenu(repair));
  return (
    <li className={styles.card} {...longPress}>
      <button type="button" className={styles.open} onClick={() => onOpen(repair)}>
        <CaseCard repair={repair} now={now} />
      </button>
    </li>
  );
}

function laneName({ key, name }: BoardLane, t: ReturnType<typeof useText>): string {
  if (key === 'unassigned') return t(unassigned);
  return key === 'urgent' || key === 'normal' ? t(casePriorities.labels[key]) : (name ?? '');
}
