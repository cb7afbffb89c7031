/*
 * Describes the columns of the sales table: how a cell is drawn, what it sorts by and how much
 * room it gets. Cells that need the language or formats are small components, because hooks cannot
 * run in the plain `value` functions. Sorting uses the raw fields of the summary rather than the
 * displayed text, and a column without `sort` offers no sort value.
 */
import { mdiCellphone } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import * as words from '#core/l10n/words.ts';
import { Icon } from '#core/ui/icon.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { UserText } from '#core/ui/list/user-text.tsx';
import { VisuallyHidden } from '#core/ui/visually-hidden.tsx';
import { waysOfPaying } from '../../data/history/sale-export.ts';
import type { SaleSummary } from '../../data/history/sale-summary.ts';
import * as texts from '../../texts.ts';
import styles from './sale-columns.module.css';
import { SaleAmount, SaleNumber, SaleStanding, TierLetter } from './sale-marks.tsx';
import { tier, usedDevice } from './texts.ts';

/**
 * Both flags are decided by the caller; nothing here checks whether the viewer may see margins.
 */
interface Shown {
  /** The list covers a single day, so the column shows only the time. */
  readonly ofOneDay: boolean;
  readonly margins: boolean;
}

/**
 * Calls no hooks, so it can be used outside a component. `ofOneDay` changes both the text of the
 * time column and its width, 96 instead of 152, and the two have to stay in step.
 */
export function saleColumns({ ofOneDay, margins }: Shown): readonly Column<SaleSummary>[] {
  const columns: (Column<SaleSummary> | false)[] = [
    {
      key: 'number',
      title: texts.saleNumber,
      value: (sale) => <SaleNumber sale={sale} />,
      sort: (sale) => sale.number,
      minWidth: 120,
    },
    {
      key: 'time',
      title: texts.time,
      value: ({ soldAt }) => <SoldAt time={soldAt} ofOneDay={ofOneDay} />,
      // The full timestamp, even when the cell shows only the time of day.
      sort: (sale) => sale.soldAt,
      width: ofOneDay ? 96 : 152,
    },
    {
      key: 'customer',
      title: words.customer,
      value: (sale) => <Buyer sale={sale} />,
      // Lower case keeps "anna" and "Anna" together. A sale without a customer gives undefined,
      // not the walk-in text that its cell shows.
      sort: (sale) => sale.customerName?.toLowerCase(),
      share: 2,
      minWidth: 140,
    },
    {
      key: 'items',
      title: texts.items,
      value: (sale) => <Items sale={sale} />,
      sort: (sale) => sale.lineCount,
      share: 3,
      minWidth: 160,
      desktopOnly: true,
    },
    {
      key: 'tier',
      title: tier,
      value: (sale) => <TierLetter sale={sale} />,
      width: 80,
      desktopOnly: true,
    },
    {
      key: 'payment',
      title: texts.payment,
      value: (sale) => <Payment sale={sale} />,
      // Joined into one string, so sales paid with the same methods in the same order sort next to
      // each other.
      sort: (sale) => sale.methods.join(),
      share: 2,
      desktopOnly: true,
    },
    {
      key: 'seller',
      title: texts.seller,
      value: ({ soldByName }) => soldByName && <UserText>{soldByName}</UserText>,
      sort: (sale) => sale.soldByName?.toLowerCase(),
      share: 2,
      desktopOnly: true,
    },
    {
      key: 'total',
      title: texts.total,
      value: (sale) => <SaleAmount sale={sale} amount={sale.total} />,
      sort: (sale) => sale.total,
      minWidth: 120,
      align: 'end',
    },
    margins && {
      key: 'margin',
      title: texts.margin,
      value: (sale) => <SaleAmount sale={sale} amount={sale.margin} />,
      // Turns a null margin into undefined, the same value that the name columns give for a
      // missing name.
      sort: (sale) => sale.margin ?? undefined,
      minWidth: 112,
      align: 'end',
      desktopOnly: true,
    },
    {
      key: 'status',
      title: words.status,
      value: (sale) => <SaleStanding sale={sale} align="start" />,
      width: 152,
    },
  ];
  // Without `margins`, the list holds `false` in place of that column; this drops it and narrows
  // the type to real columns.
  return columns.filter((column) => column !== false);
}

function SoldAt({ time, ofOneDay }: { time: number; ofOneDay: boolean }) {
  const format = useFormats();
  return ofOneDay ? format.time(time) : format.dateTime(time);
}

/**
 * An empty name counts as a walk-in here, just as null does.
 */
function Buyer({ sale: { customerName } }: { sale: SaleSummary }) {
  const t = useText();
  return customerName ? <UserText>{customerName}</UserText> : t(texts.walkIn);
}

function Items({ sale: { items, hasUsedDevice } }: { sale: SaleSummary }) {
  const t = useText();
  // Comes before the check for a used device, so a sale without item text shows the dash and no
  // icon.
  if (!items) return '—';
  if (!hasUsedDevice) return <UserText>{items}</UserText>;
  return (
    <span className={styles.device}>
      <Icon path={mdiCellphone} size={16} />
      <VisuallyHidden>{t(usedDevice)}</VisuallyHidden>
      <UserText>{items}</UserText>
    </span>
  );
}

function Payment({ sale }: { sale: SaleSummary }) {
  // `waysOfPaying` takes the translating function as an argument, which this component gets from
  // the hook. An empty result becomes a dash.
  return waysOfPaying(sale, useText()) || '—';
}
