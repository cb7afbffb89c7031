/*
 * Describes how a list presents the sample repairs, once as table columns and once as a card for
 * each repair. In a column, value gives what the cell shows and sort gives the plain field to
 * compare. Columns without sort get a title that cannot be pressed.
 */
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import { formatPhone } from '#core/phone/phone.ts';
import { StatusBadge } from '../feedback/status-badge.tsx';
import { MoneyText } from '../figures/money-text.tsx';
import type { Column } from './column.ts';
import { ListCard } from './list-card.tsx';
import type { SomeRepair } from './some-repairs.ts';

const ready = text('Prêt', 'Ready', 'جاهز');

function Status({ repair }: { repair: SomeRepair }) {
  const t = useText();
  return <StatusBadge tone={repair.status} label={t(ready)} size="s" />;
}

const columns: Column<SomeRepair>[] = [
  {
    key: 'reference',
    title: text('Réf.', 'Ref.', 'المرجع'),
    // The reference reads from left to right even when the page runs from right to left, as in
    // Arabic.
    value: (repair) => <bdi dir="ltr">{repair.reference}</bdi>,
    sort: (repair) => repair.reference,
    width: 110,
  },
  {
    key: 'customer',
    title: words.customer,
    value: (repair) => repair.customer,
    sort: (repair) => repair.customer,
    share: 2,
    minWidth: 160,
  },
  {
    key: 'phone',
    title: words.phone,
    // Without a phone number the value stays undefined, so formatPhone is not called and the
    // table's cell handles the gap.
    value: (repair) => repair.phone && formatPhone(repair.phone),
    width: 140,
    desktopOnly: true,
  },
  {
    key: 'device',
    title: text('Appareil', 'Device', 'الجهاز'),
    value: (repair) => `${repair.device} · ${repair.problem}`,
    share: 3,
    minWidth: 160,
  },
  {
    key: 'status',
    title: words.status,
    value: (repair) => <Status repair={repair} />,
    width: 100,
  },
  {
    key: 'balance',
    title: words.balance,
    value: (repair) => <MoneyText amount={repair.balance} tone="signed" />,
    // Sorts by the number itself, because the cell's value is an element and cannot be compared.
    sort: (repair) => repair.balance,
    align: 'end',
    width: 120,
  },
];

/** The properties of a `DataList` for the sample repairs. */
export const someList = {
  rowId: (repair: SomeRepair) => repair.id,
  columns,
  card: (repair: SomeRepair) => (
    <ListCard
      title={repair.customer}
      details={`${repair.device} · ${repair.problem}`}
      end={
        <>
          <Status repair={repair} />
          {repair.balance > 0 && <MoneyText amount={repair.balance} tone="signed" />}
        </>
      }
    />
  ),
};
