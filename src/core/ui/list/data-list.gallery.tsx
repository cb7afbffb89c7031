import { mdiCellphone, mdiPlus } from '@mdi/js';
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { formatPhone } from '#core/phone/phone.ts';
import { useContainer } from '#core/providers/index.ts';
import { IntentButton } from '../actions/intent-button.tsx';
import { StatusBadge } from '../feedback/status-badge.tsx';
import { MoneyText } from '../figures/money-text.tsx';
import { Sample } from '../gallery/sample.tsx';
import { showMenu } from '../menu/show-menu.tsx';
import type { Column } from './column.ts';
import { DataList } from './data-list.tsx';
import { ListCard } from './list-card.tsx';
import { type SampleRepair, sampleRepair, sampleRepairs } from './sample-repairs.ts';

const newRepair = text('Nouvelle réparation', 'New repair', 'إصلاح جديد');
const ready = text('Prêt', 'Ready', 'جاهز');
const open = text('Ouvrir', 'Open', 'فتح');

function Status({ repair }: { repair: SampleRepair }) {
  const t = useText();
  return <StatusBadge tone={repair.status} label={t(ready)} size="s" />;
}

const columns: Column<SampleRepair>[] = [
  {
    key: 'reference',
    title: text('Réf.', 'Ref.', 'المرجع'),
    value: (repair) => <bdi dir="ltr">{repair.reference}</bdi>,
    sort: (repair) => repair.reference,
    width: 110,
  },
  {
    key: 'customer',
    title: text('Client', 'Customer', 'الزبون'),
    value: (repair) => repair.customer,
    sort: (repair) => repair.customer,
    share: 2,
    minWidth: 160,
  },
  {
    key: 'phone',
    title: text('Téléphone', 'Phone', 'الهاتف'),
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
    title: text('Statut', 'Status', 'الحالة'),
    value: (repair) => <Status repair={repair} />,
    width: 100,
  },
  {
    key: 'balance',
    title: text('Solde', 'Balance', 'الرصيد'),
    value: (repair) => <MoneyText amount={repair.balance} tone="signed" />,
    sort: (repair) => repair.balance,
    align: 'end',
    width: 120,
  },
];

const list = {
  rowId: (repair: SampleRepair) => repair.id,
  columns,
  card: (repair: SampleRepair) => (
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

/** Selectable, with a sort, and rows that come in while one reads. */
export function LongList() {
  const t = useText();
  const container = useContainer();
  const [rows, setRows] = useState(() => sampleRepairs(5000));
  const [selection, setSelection] = useState<ReadonlySet<string>>(new Set(['repair-4998', 'repair-4995']));
  const [opened, setOpened] = useState<string>();
  return (
    <Sample name="5000 rows" wide>
      <IntentButton
        label={t(newRepair)}
        icon={mdiPlus}
        onPress={() => setRows([sampleRepair(rows.length + 1), ...rows])}
        testId="add"
      />
      <div style={{ display: 'flex', height: 560, marginBlockStart: 12 }}>
        <DataList
          {...list}
          rows={rows}
          selection={selection}
          onSelect={setSelection}
          onOpen={(repair) => setOpened(repair.id)}
          onMenu={(repair, at) =>
            showMenu(container, {
              title: repair.reference,
              actions: [{ label: t(open), icon: mdiCellphone, onPress: () => setOpened(repair.id) }],
              at,
            })
          }
          activeId={opened}
          onRefresh={() => new Promise((resolve) => setTimeout(resolve, 1000))}
          detail={(repair) => <h3 style={{ padding: 24 }}>{repair.customer}</h3>}
        />
      </div>
    </Sample>
  );
}

export function EmbeddedList() {
  return (
    <Sample name="embedded" wide>
      <DataList {...list} rows={sampleRepairs(3)} sort={{ key: 'balance', ascending: false }} embedded />
    </Sample>
  );
}

export function ListStates() {
  return (
    <>
      <Sample name="loading" wide>
        <DataList {...list} rows={{ status: 'loading' }} />
      </Sample>
      <Sample name="failed" wide>
        <DataList {...list} rows={{ status: 'error', error: new Error() }} onRetry={() => {}} />
      </Sample>
      <Sample name="empty" wide>
        <DataList {...list} rows={[]} />
      </Sample>
    </>
  );
}
