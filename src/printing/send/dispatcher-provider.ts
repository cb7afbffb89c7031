import { printerSocketsProvider, printPagesProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';
import { renderEscPosDocument } from '../commands/escpos-ticket.ts';
import { renderLabelsForPrinter } from '../labels/label-commands.ts';
import { drawTicket } from '../ticket/draw-ticket.ts';
import { PrintDispatcher } from './print-dispatcher.ts';
import { PrinterLanes } from './printer-lanes.ts';

export const printDispatcherProvider = service(
  'printDispatcher',
  (ref) =>
    new PrintDispatcher(new PrinterLanes(ref.read(printerSocketsProvider)), {
      ticket: (document, printer) => renderEscPosDocument(document, printer, drawTicket),
      labels: renderLabelsForPrinter,
      async systemDialog(output, copies) {
        const { pagesForDialog } = await import('./pages-for-dialog.ts');
        return ref.read(printPagesProvider)(await pagesForDialog(output, copies), output.reference);
      },
    }),
);
