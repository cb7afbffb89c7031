/*
 * Builds the page actions that export or print one report. Both go through `request`, which
 * fetches the file or tells the member that it comes later. An export is then delivered to the
 * device, while a print job tries the printer first and falls back to delivery. Each of the two
 * has its own `useAction`, so one can be busy without the other showing it.
 */
import { mdiFileExportOutline, mdiFilePdfBox, mdiFileTableOutline, mdiPrinterOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { deliverFileProvider, printPdfProvider } from '#core/device/capabilities.ts';
import { comesLater, exportLabel } from '#core/export/texts.ts';
import { useText } from '#core/l10n/language.ts';
import { print } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { showMenu } from '#core/ui/menu/show-menu.tsx';
import type { PageAction } from '#core/ui/page/page-action.ts';
import { type ReportFormat, requestReport } from '../../data/export/request-report.ts';
import { type ReportId, reports } from '../../data/reports.ts';

const toExcel = text('Exporter en Excel', 'Export to Excel', 'تصدير إلى Excel');
const toPdf = text('Exporter en PDF', 'Export to PDF', 'تصدير إلى PDF');
const notExported = text(
  "L'export n'a pas pu être créé.",
  'The export could not be created.',
  'تعذر إنشاء ملف التصدير.',
);
const printFromFile = text(
  'Ce navigateur ne peut pas imprimer ici. Ouvrez le fichier PDF téléchargé pour imprimer.',
  'This browser cannot print from here. Open the downloaded PDF file to print.',
  'لا يمكن لهذا المتصفح الطباعة من هنا. افتح ملف PDF الذي تم تنزيله لطباعته.',
);

/** The menu entries that export a report, for members who may do so. The server makes the files. */
export function useReportFiles(id: ReportId): readonly PageAction[] {
  const t = useText();
  const container = useContainer();
  // This is watched, so the entries come and go when the permissions change.
  const mayExport = useWatch(currentPermissionsProvider).has('data.export');
  // The message for a missing file is shown here, so both callers only have to stop when they get
  // nothing.
  const request = async (format: ReportFormat) => {
    const file = await requestReport(container, id, format);
    if (!file) showSnack(container, t(comesLater));
    return file;
  };
  const exporting = useAction(
    async (format: ReportFormat) => {
      const file = await request(format);
      if (file) await container.read(deliverFileProvider)(file);
    },
    undefined,
    { failed: notExported },
  );
  const printing = useAction(
    async () => {
      const file = await request('pdf');
      // Ends when there is no file or when printing worked. Only a falsy answer from the printer
      // leads on to the delivery below.
      if (!file || (await container.read(printPdfProvider)(file, t(reports[id].title)))) return;
      // The hint tells the reader to open the downloaded file, so it appears only if the delivery
      // reports success.
      if (await container.read(deliverFileProvider)(file)) showSnack(container, t(printFromFile));
    },
    undefined,
    { failed: notExported },
  );
  // This must stay below the hooks, which React needs in the same order on each render.
  if (!mayExport) return [];
  // Both formats run through `exporting`, so either of them makes the export entry show that it is
  // loading.
  const formats = [
    {
      label: t(toExcel),
      icon: mdiFileTableOutline,
      onPress: () => exporting.run('xlsx'),
      testId: 'report-export-xlsx',
    },
    {
      label: t(toPdf),
      icon: mdiFilePdfBox,
      onPress: () => exporting.run('pdf'),
      testId: 'report-export-pdf',
    },
  ];
  return [
    {
      label: t(exportLabel),
      icon: mdiFileExportOutline,
      intent: 'neutral',
      loading: exporting.busy,
      // Pressing this only opens the menu. The request starts once a format is chosen there.
      onPress: () => showMenu(container, { title: t(exportLabel), actions: formats }),
      testId: `report-export-${id}`,
    },
    {
      label: t(print),
      icon: mdiPrinterOutline,
      intent: 'neutral',
      loading: printing.busy,
      onPress: printing.run,
      testId: `report-print-${id}`,
    },
  ];
}
