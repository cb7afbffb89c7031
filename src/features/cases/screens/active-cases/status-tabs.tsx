/*
 * Sorts the repairs of the board into one tab per open status and shows one tab at a time. The
 * rows come from `repairs`, while the figures in the labels come from `counts`, so a tab can
 * announce more than it lists. Until somebody chooses a tab, an empty one gives way to the first
 * status that has repairs.
 */
import { useState } from 'react';
import { caseStatuses, openStatuses } from '#core/codes/cases.ts';
import { sumOf } from '#core/data/group-by.ts';
import { useText } from '#core/l10n/language.ts';
import { useLongPress } from '#core/ui/actions/use-long-press.ts';
import { Tabs } from '#core/ui/layout/tabs.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { CardButton } from '../../components/card-button.tsx';
import { CaseCard } from '../../components/case-card.tsx';
import type { CaseSummary } from '../../data/case-summary.ts';
import type { BoardRepairs } from './board-column.tsx';
import styles from './case-board.module.css';

/** The board on a phone, with a tab for each status. It opens at the first status that has repairs. */
export function StatusTabs({ repairs, counts, showAll, now, onOpen, onMenu }: BoardRepairs) {
  const t = useText();
  const [shown, show] = useState<string>(openStatuses[0]!);
  const [isChosen, setChosen] = useState(false);
  // An entry in `counts` is enough here; the number inside it is not looked at.
  const hasRepairs = (status: string) => counts.some((counted) => counted.status === status);
  // The tab only changes by itself when it is empty: repairs that arrive must not move the list under somebody's
  // finger.
  const next = isChosen || hasRepairs(shown) ? undefined : openStatuses.find(hasRepairs);
  // Setting state while rendering makes React render again at once. It cannot loop: the new tab
  // has repairs, so the next pass finds no `next`.
  if (next) show(next);
  const choose = (status: string) => {
    // From here on the tab stays where the member put it, even if its last repair leaves.
    setChosen(true);
    show(status);
  };
  const tabs = openStatuses.map((status) => {
    const own = repairs.filter((repair) => repair.status === status);
    // Entries of the same status are added up, for instance 3 and 4 to 7. If only 5 of those 7 are
    // among the rows, the list ends with a row that offers the rest.
    const count = sumOf(
      counts.filter((counted) => counted.status === status),
      (counted) => counted.count,
    );
    return {
      id: status,
      label: `${t(caseStatuses.labels[status])} (${count})`,
      testId: `case-board-tab-${status}`,
      content: (
        <ul className={`${styles.cards} ${styles.phone}`} data-testid={`case-board-list-${status}`}>
          {own.map((repair) => (
            <TabCard key={repair.id} repair={repair} now={now} onOpen={onOpen} onMenu={onMenu} />
          ))}
          {own.length < count && (
            <li>
              <Rest of={{ data: own, count, showMore: showAll }} testId={`case-board-more-${status}`} />
            </li>
          )}
        </ul>
      ),
    };
  });
  return (
    <div className={styles.tabs}>
      <Tabs tabs={tabs} value={shown} onChange={choose} testId="case-board-tabs" />
    </div>
  );
}

type TabCardProps = Pick<BoardRepairs, 'now' | 'onOpen' | 'onMenu'> & { repair: CaseSummary };

function TabCard({ repair, now, onOpen, onMenu }: TabCardProps) {
  // Each card needs its own long press, and a hook may not be called inside the loop over the
  // repairs, hence a component per card.
  const longPress = useLongPress(() => onMenu(repair));
  return (
    <li className={styles.card} {...longPress}>
      <CardButton onPress={() => onOpen(repair)}>
        <CaseCard repair={repair} now={now} inColumn />
      </CardButton>
    </li>
  );
}
