/*
 * Shows `DataList` in its main situations, each time with the props of `someList` and other rows.
 * `LongList` keeps rows, selection and the opened row in its own state: the list reports through
 * callbacks, and the new state returns to it as props. The other samples have fixed rows.
 */
import { mdiCellphone, mdiDelete, mdiPlus } from '@mdi/js';
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { deleteLabel } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '../actions/intent-button.tsx';
import { Sample } from '../gallery/sample.tsx';
import { showMenu } from '../menu/show-menu.tsx';
import { DataList } from './data-list.tsx';
import { someList } from './some-list.tsx';
import { someRepair, someRepairs } from './some-repairs.ts';

const newRepair = text('Nouvelle réparation', 'New repair', 'إصلاح جديد');
const open = text('Ouvrir', 'Open', 'فتح');

/** With selection, sorting, and rows that arrive while somebody reads. */
export function LongList() {
  const t = useText();
  const container = useContainer();
  const [rows, setRows] = useState(() => someRepairs(5000));
  const [selection, setSelection] = useState<ReadonlySet<string>>(new Set(['repair-4998', 'repair-4995']));
  // Serves as `activeId`. The detail appears beside the table only from a width of 1600. In a
  // narrower list, opening a row just sets this id.
  const [opened, setOpened] = useState<string>();
  return (
    <Sample name="5000 rows" wide>
      <IntentButton
        label={t(newRepair)}
        icon={mdiPlus}
        onPress={() => setRows([someRepair(rows.length + 1), ...rows])}
        testId="add"
      />
      <div style={{ display: 'flex', height: 560, marginBlockStart: 12 }}>
        <DataList
          {...someList}
          rows={rows}
          selection={selection}
          onSelect={setSelection}
          onOpen={(repair) => setOpened(repair.id)}
          onMenu={(repair, at) =>
            showMenu(container, {
              title: repair.reference,
              actions: [
                { label: t(open), icon: mdiCellphone, onPress: () => setOpened(repair.id) },
                {
                  label: t(deleteLabel),
                  icon: mdiDelete,
                  // If the removed row was the opened one, its id stays in `opened`. `DataList`
                  // then finds no row for it and leaves out the detail.
                  onPress: () => setRows(rows.filter(({ id }) => id !== repair.id)),
                  testId: 'remove',
                },
              ],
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

/** The large amount needs more than its column's usual width. */
const embeddedRows = [{ ...someRepair(4), balance: 128_475_000_000 }, ...someRepairs(3)];

/**
 * Without `onSort`, the sort given here is only the initial one, and the list keeps later choices
 * itself. In the table, the drawn cell of the large amount is measured first, and then its column
 * is widened, to 240 at most.
 */
export function EmbeddedList() {
  return (
    <Sample name="embedded" wide>
      <DataList {...someList} rows={embeddedRows} sort={{ key: 'balance', ascending: false }} embedded />
    </Sample>
  );
}

/**
 * Rows with a `status` are taken as live data, a plain array as loaded. The error view needs a
 * failure without data, the skeleton needs loading without rows, and an empty array leads to the
 * empty view.
 */
export function ListStates() {
  return (
    <>
      <Sample name="loading" wide>
        <DataList {...someList} rows={{ status: 'loading' }} />
      </Sample>
      <Sample name="failed" wide>
        <DataList {...someList} rows={{ status: 'error', error: new Error() }} onRetry={() => {}} />
      </Sample>
      <Sample name="empty" wide>
        <DataList {...someList} rows={[]} />
      </Sample>
    </>
  );
}
