import { type PrinterRole, printerRoles } from '#core/codes/printing.ts';
import type { Translate } from '#core/l10n/text.ts';
import { askForPrinter, noPrinter } from '../texts.ts';

/** Says which kinds of printers this device has not got, and to a member who can't set any up, who can. */
export function missingPrinters(t: Translate, roles: Iterable<PrinterRole>, maySetUp: boolean): string {
  const missing = [...roles].map((role) => t(noPrinter, { use: t(printerRoles.labels[role]) }));
  return [...missing, ...(maySetUp ? [] : [t(askForPrinter)])].join(' ');
}
