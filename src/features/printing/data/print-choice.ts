import type { DocumentType } from '#core/codes/printing.ts';
import { type DocumentSize, paperSizes } from '#documents/paper-sizes.ts';
import { type PrinterProfile, takesAny } from '#printing/printers/printer-profile.ts';
import { type PrinterResolver, sizeForPrinter } from '#printing/printers/printer-resolver.ts';

/** What a document is printed on. Without a printer it goes to the system's dialog. */
export interface PrintChoice {
  readonly size: DocumentSize;
  readonly printer: PrinterProfile | undefined;
}

/** What a document goes to when nobody chooses: its own printer or else the default one, with the paper that is in it. */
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

/** Where nobody is there to choose, only sheets go to the system's dialog. */
export function needsPrinter({ size, printer }: PrintChoice): boolean {
  return !printer && paperSizes[size].layout !== 'page';
}

/** The size follows the printer. */
export function withPrinter(
  { size }: PrintChoice,
  printer: PrinterProfile | undefined,
  sizes: readonly DocumentSize[],
): PrintChoice {
  return { printer, size: printer ? sizeForPrinter(printer, sizes, size) : size };
}

/** The printer stays if it has such paper. */
export function withSize(
  { printer }: PrintChoice,
  size: DocumentSize,
  resolver: PrinterResolver,
  type: DocumentType,
): PrintChoice {
  const fits = printer && takesAny(printer, [size]);
  return { size, printer: fits ? printer : resolver.printerFor(type, paperSizes[size].layout) };
}
