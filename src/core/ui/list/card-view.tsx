/*
 * Draws the rows as cards for narrow widths. `DataList` passes the props it shares with the table,
 * and they go on whole to `useRowList`, which answers with the rows to draw, their positions and
 * the total height. Its handlers sit on the outer element, so the cards have none of their own and
 * carry only their index as data. `rows` and `ids` run in parallel: the same index must mean the
 * same row in both.
 */
import { type ReactNode, useId } from 'react';
import { NamedWith } from '../named-with.ts';
import styles from './card-view.module.css';
import type { ListViewProps } from './data-list.tsx';
import { howMany } from './selection.ts';
import { useHeight } from './use-height.ts';
import { useRowList } from './use-row-list.ts';

interface CardViewProps<Row> extends ListViewProps<Row> {
  card: (row: Row, selected: boolean) => ReactNode;
  cardAction: ((row: Row) => ReactNode) | undefined;
  cardHeading: ((row: Row) => string) | undefined;
}

/** An estimate, until the real heights are measured. */
const cardHeight = 88;

export function CardView<Row>({ card, cardAction, cardHeading, ...view }: CardViewProps<Row>) {
  const { rows, ids, count, selection, onToggle, onOpen, onMenu, above, embedded } = view;
  // Once something is selected, a press toggles a card instead of opening it, until the selection
  // is empty again. Without `onToggle` a press can only open.
  const selecting = onToggle !== undefined && howMany(ids, selection) !== 'none';
  const onPress = selecting ? onToggle : onOpen;
  const [head, start] = useHeight();
  // Sets the element ids of this list apart from those of another one on the page that shows the
  // same rows. `cardAction` is given the id of its card's content through `NamedWith`.
  const name = useId();
  // Holding selects where rows are selectable, and otherwise opens the menu. `onMenu` is wrapped
  // so that it gets the row alone, without a point.
  const list = useRowList<Row>({
    ...view,
    start,
    rowHeight: cardHeight,
    gap: 8,
    onPress,
    onHold: onToggle ?? (onMenu && ((row) => onMenu(row))),
  });

  return (
    <div
      ref={list.scroller}
      className={embedded ? styles.embedded : styles.scroller}
      data-testid="tvx-data-list.cards"
      {...list.handlers}
    >
      {above && (
        <div ref={head} className={styles.above}>
          {above}
        </div>
      )}
      <ul className={styles.cards} style={{ height: list.height }}>
        {list.rows.map(({ index, top }) => {
          const row = rows[index]!;
          const id = ids[index]!;
          const selected = selection.has(id);
          const heading = cardHeading?.(row);
          // Taken from all rows, not from the drawn ones, so a heading stays with its card
          // wherever scrolling begins to draw. With the headings Monday, Monday, Tuesday, the
          // cards 0 and 2 show one.
          const before = rows[index - 1];
          const isFirst = before === undefined || cardHeading?.(before) !== heading;
          return (
            <li
              key={id}
              ref={embedded ? undefined : list.measure}
              aria-posinset={index + 1}
              aria-setsize={count}
              className={styles.item}
              style={top === undefined ? undefined : { position: 'absolute', top }}
              data-index={index}
            >
              {heading && isFirst && <h2 className={styles.heading}>{heading}</h2>}
              <div
                className={selected ? `${styles.card} ${styles.selected}` : styles.card}
                data-row={index}
                data-testid={`tvx-data-list.card.${id}`}
              >
                <div
                  id={`${name}-${id}`}
                  {...(onPress && { role: 'button', 'aria-pressed': onToggle && selected })}
                  tabIndex={index === list.tabStop ? 0 : -1}
                  className={styles.content}
                  data-takes-focus
                >
                  {card(row, selected)}
                </div>
                {cardAction && <NamedWith value={`${name}-${id}`}>{cardAction(row)}</NamedWith>}
              </div>
            </li>
          );
        })}
      </ul>
    </div>
  );
}
