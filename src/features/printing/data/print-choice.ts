import type { DocumentType } from '#core/codes/printing.ts';
import { type DocumentSize, paperSizes } from '#documents/paper-sizes.ts';
import { type PrinterProfile, takesAny } from '#printing/printers/printer-profile.ts';
import { type PrinterResolver, sizeForPrinter } from '#printing/printers/printer-resolver.ts';

/** The printer and size for a document. Without a printer, the system's dialog is used. */
export interface PrintChoice {
  readonly size: DocumentSize;
  readonly printer: PrinterProfile | undefined;
}

/**
 * The default choice for a document: the printer chosen for it or else the default printer, and the size of its paper.
 */
export function usualChoice(
  resolver: PrinterResolver,
  type: DocumentType,
  sizes: readonly DocumentSize[],
  usualSize: DocumentSize,
): PrintChoice {
  const routed = resolver.routedPrinter(type);
  const size = routed && takesAny(routed, sizes) ? sizeForPrinter(routed, sizes, usualSize) : usualSize;
  const printer = resolver.printerFor(type, paperSizes[size].layout);
  return withPrinter({ size, printer }, printer, sizes);
}

/** Whether a document can only be printed automatically with a printer. Sheets can also go to the system's dialog. */
export function needsPrinter({ size, printer }: PrintChoice): boolean {
  return !printer && paperSizes[size].layout !== 'page';
}

/** Changes the printer, and the size to its paper. */
export function withPrinter(
  { size }: PrintChoice,
  printer: PrinterProfile | undefined,
  sizes: readonly DocumentSize[],
): PrintChoice {
  return { printer, size: printer ? sizeForPrinter(printer, sizes, size) : size };
}

/** Changes the size. The printer only changes if it has no such paper. */
export function withSize(
  { printer }: PrintChoice,
  size: DocumentSize,
  resolver: PrinterResolver,
  type: DocumentType,
): PrintChoice {
  const fits = printer && takesAny(printer, [size]);
  return { size, printer: fits ? printer : resolver.printerFor(type, paperSizes[size].layout) };
}
