/*
 * Shows the stock movements of a part through HistoryList, which receives both table columns and a
 * card for each movement. The two layouts share the type badge, the moved quantity, the link to a
 * repair and the button to take a movement back, so a change to one of these shows in both.
 * MovementsTab starts with 50 rows and leaves larger limits to the list.
 */
import { mdiSwapVertical } from '@mdi/js';
import { useMemo } from 'react';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { stockAdjustmentReasons } from '#core/codes/parts.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { FactLine } from '#core/ui/figures/fact-line.tsx';
import { Formatted } from '#core/ui/figures/formatted.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { orDash } from '#core/ui/figures/or-dash.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { ListCard } from '#core/ui/list/list-card.tsx';
import { type PartMovement, partMovementsProvider } from '../../data/history/part-movements.ts';
import { partFields } from '../../texts.ts';
import { CaseLink } from './case-link.tsx';
import { HistoryList } from './history-list.tsx';
import { MovementTypeBadge } from './movement-type-badge.tsx';
import styles from './movements-tab.module.css';
import { TakeBackButton } from './take-back-button.tsx';
import * as texts from './texts.ts';

export function MovementsTab({ partId }: { partId: string }) {
  const seesCosts = useWatch(currentPermissionsProvider).has('parts.view_buy_price');
  // The filter relies on the key 'cost' of the column below. If that key were renamed, the column
  // would appear for members without the permission. The memo keeps the same array until the
  // permission changes.
  const shown = useMemo(() => columns.filter(({ key }) => seesCosts || key !== 'cost'), [seesCosts]);
  return (
    <HistoryList
      name="part-movements"
      title={texts.tabs.movements}
      first={50}
      rows={(limit) => partMovementsProvider({ partId, limit })}
      columns={shown}
      card={(movement) => <MovementCard movement={movement} />}
      icon={mdiSwapVertical}
      empty={texts.noMovements}
      failed={texts.movementsFailed}
    />
  );
}

/**
 * Created once for the module. MovementsTab stands above it but reads it only when rendering,
 * after the module has loaded.
 */
const columns: readonly Column<PartMovement>[] = [
  {
    key: 'date',
    title: texts.columns.date,
    value: ({ occurredAt }) => <Formatted as="dateTime" value={occurredAt} />,
    width: 140,
  },
  {
    key: 'type',
    title: texts.columns.type,
    value: ({ type }) => <MovementTypeBadge type={type} />,
    minWidth: 104,
  },
  {
    key: 'qty',
    title: texts.columns.qty,
    value: (movement) => <MovedQty movement={movement} />,
    align: 'end',
    width: 120,
  },
  {
    key: 'case',
    title: texts.columns.repair,
    value: (movement) => (
      <Row align="center">
        <Origin movement={movement} />
        <TakeBackButton movement={movement} />
      </Row>
    ),
    minWidth: 108,
  },
  { key: 'user', title: texts.columns.user, value: ({ userName }) => userName, desktopOnly: true },
  {
    key: 'cost',
    title: partFields.unitCost,
    // Compared with null so that a cost of 0 is still shown.
    value: ({ unitCost }) => unitCost !== null && <MoneyText amount={unitCost} />,
    align: 'end',
    width: 108,
    desktopOnly: true,
  },
];

/** A link to the repair of a movement, or the number of the delivery note. */
function Origin({ movement: { caseId, caseReference, documentRef } }: { movement: PartMovement }) {
  // The link needs both the id and the reference. If either is absent, the cell falls back to the
  // document number.
  if (caseId && caseReference) return <CaseLink id={caseId} reference={caseReference} />;
  // Without a document number the empty value itself goes to orDash. The bdi element keeps a
  // number such as "BL-204/7" in its own order within Arabic text.
  return orDash(documentRef && <bdi dir="ltr">{documentRef}</bdi>);
}

/**
 * A quantity of 3 is shown as "+3", while 0 gets no sign. For -2 only the style is added here, so
 * the minus has to come from the formatter. The stock after the movement is left out when it is
 * null but shown when it is 0.
 */
function MovedQty({ movement: { qty, qtyAfter } }: { movement: PartMovement }) {
  const t = useText();
  const format = useFormats();
  return (
    <span className={styles.qty}>
      <bdi dir="ltr" className={qty < 0 ? styles.taken : undefined}>
        {qty > 0 && '+'}
        {format.quantity(qty)}
      </bdi>
      {qtyAfter !== null && (
        <span className={styles.after}>{t(texts.stockAfter, { quantity: format.quantity(qtyAfter) })}</span>
      )}
    </span>
  );
}

/**
 * The card also carries the reason and the note, for which the table has no column.
 */
function MovementCard({ movement }: { movement: PartMovement }) {
  const t = useText();
  const format = useFormats();
  const { id, type, reason, takesBack, unitCost, caseId, caseReference, documentRef } = movement;
  // Entries that do not apply are falsy or null and are left for joinFacts to drop. The document
  // number appears only without a repair, and a movement that takes another back says so instead
  // of giving its reason. For example, a delivery with a document number, a user and no cost gives
  // the date, that number and the user.
  const facts = [
    format.dateTime(movement.occurredAt),
    !caseId && documentRef,
    takesBack ? t(texts.takeBack.done) : reason && t(stockAdjustmentReasons.labels[reason]),
    unitCost !== null && format.money(unitCost),
    movement.userName,
    movement.note,
  ];
  return (
    <ListCard
      title={<MovementTypeBadge type={type} />}
      details={
        <>
          <FactLine>{joinFacts(facts)}</FactLine>
          {caseId && caseReference && <CaseLink id={caseId} reference={caseReference} />}
        </>
      }
      end={
        <>
          <MovedQty movement={movement} />
          <TakeBackButton movement={movement} />
        </>
      }
      testId={`part-movement-card.${id}`}
    />
  );
}
