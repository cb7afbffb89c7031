import { mdiFileDocumentOutline, mdiFileExportOutline, mdiFileTableOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { lacksRowsProvider } from '#core/sync/arriving.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { notHereYet } from '#core/ui/feedback/unless-arriving.tsx';
import { showMenu } from '#core/ui/menu/show-menu.tsx';
import type { PageAction } from '#core/ui/page/page-action.ts';
import type { ExportFormat } from './export-format.ts';
import { exportList } from './export-list.ts';
import type { ExportTable } from './export-table.ts';
import { exportLabel } from './texts.ts';

/**
 * The action that exports a list, for members who may do that. `rows` returns all rows, in the list's order. Without it there
 * is nothing to export yet.
 */
export function useListExport<Row>(
  table: ExportTable<Row> | undefined,
  rows: (() => Promise<readonly Row[]>) | undefined,
): PageAction | undefined {
  const t = useText();
  const container = useContainer();
  const mayExport = useWatch(currentPermissionsProvider).has('data.export');
  const lacksRows = useWatch(table?.lacks ?? lacksRowsProvider);
  const work = useAction(async (format: ExportFormat) => {
    if (table && rows) await exportList(container, table, rows, format);
  });
  if (!table || !mayExport) return undefined;
  const askFormat = () =>
    showMenu(container, {
      title: t(exportLabel),
      actions: [
        {
          label: 'Excel (XLSX)',
          icon: mdiFileTableOutline,
          onPress: () => work.run('xlsx'),
          testId: 'export-xlsx',
        },
        { label: 'CSV', icon: mdiFileDocumentOutline, onPress: () => work.run('csv'), testId: 'export-csv' },
      ],
    });
  return {
    label: t(exportLabel),
    icon: mdiFileExportOutline,
    intent: 'neutral',
    loading: work.busy,
    testId: 'list-export',
    // A file without the rows that are still on their way would look complete.
    ...(lacksRows ? { tooltip: t(notHereYet) } : rows && { onPress: askFormat }),
  };
}
