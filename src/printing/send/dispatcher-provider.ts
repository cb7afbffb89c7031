/*
 * Connects the dispatcher to the device's sockets and to the three ways of printing: ticket
 * commands, label commands and the system's print dialog.
 */
import { printerSocketsProvider, printPagesProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';
import { renderEscPosDocument } from '../commands/escpos-ticket.ts';
import { renderLabelsForPrinter } from '../labels/label-commands.ts';
import { dotsPerInch } from '../printers/printer-profile.ts';
import { drawTicket } from '../ticket/draw-ticket.ts';
import { PrintDispatcher } from './print-dispatcher.ts';
import { PrinterLanes } from './printer-lanes.ts';

export const printDispatcherProvider = service(
  'printDispatcher',
  (ref) =>
    new PrintDispatcher(new PrinterLanes(ref.read(printerSocketsProvider)), {
      ticket: (document, printer) => renderEscPosDocument(document, printer, drawTicket),
      labels: renderLabelsForPrinter,
      async systemDialog(printables, printer) {
        // Loaded only when something goes to the dialog, so that other printing does not wait for
        // it.
        const { pagesForDialog } = await import('./pages-for-dialog.ts');
        const pages = await Promise.all(
          printables.map((printable) => pagesForDialog(printable, printer && dotsPerInch(printer))),
        );
        // The pages of several documents become one print job, named after the first, so
        // `printables` must not be empty.
        return ref.read(printPagesProvider)(pages.flat(), printables[0]!.output.reference);
      },
    }),
);
