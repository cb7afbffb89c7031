import type { DocumentType, PrinterRole } from '#core/codes/printing.ts';
import { type DocumentLayout, type DocumentSize, paperSizes } from '#documents/paper-sizes.ts';
import { preferred } from './default-printers.ts';
import type { PrintRoute } from './print-routes.ts';
import { naturalSize, type PrinterProfile, roleFor, takesAny } from './printer-profile.ts';

/**
 * Finds the printer of this device for a document.
 *
 *     container.read(printerResolverProvider).printerFor('intake_receipt', 'thermal')
 */
export class PrinterResolver {
  readonly #printers: readonly PrinterProfile[];
  readonly #routes: readonly PrintRoute[];

  constructor(printers: readonly PrinterProfile[], routes: readonly PrintRoute[]) {
    this.#printers = printers;
    this.#routes = routes;
  }

  /** The printer for a document with this layout. A chosen printer without suitable paper is ignored. */
  printerFor(type: DocumentType, layout: DocumentLayout): PrinterProfile | undefined {
    const role = roleFor(layout);
    const routed = this.routedPrinter(type);
    return routed?.role === role ? routed : this.defaultPrinter(role);
  }

  /** The printer that was chosen for a document, if it still exists. */
  routedPrinter(type: DocumentType): PrinterProfile | undefined {
    const { printerId } = this.routeFor(type);
    return this.#printers.find(({ id }) => id === printerId);
  }

  defaultPrinter(role: PrinterRole): PrinterProfile | undefined {
    return preferred(this.#printers.filter((printer) => printer.role === role));
  }

  routeFor(type: DocumentType): PrintRoute {
    const route = this.#routes.find((one) => one.type === type);
    return route ?? { type, printerId: undefined, autoPrint: undefined };
  }
}

/** The size to print on a chosen printer: the size of its paper, or else the preferred one, or else any that fits. */
export function sizeForPrinter(
  printer: PrinterProfile,
  offered: readonly DocumentSize[],
  preferredSize: DocumentSize,
): DocumentSize {
  const natural = naturalSize(printer);
  const fits = takesAny(printer, [preferredSize]);
  // Printers only know standard labels. If the shop has set a custom size, that is what the printer contains.
  if (fits && preferredSize === 'custom') return preferredSize;
  if (natural && offered.includes(natural)) return natural;
  if (fits) return preferredSize;
  return offered.find((size) => roleFor(paperSizes[size].layout) === printer.role) ?? preferredSize;
}
