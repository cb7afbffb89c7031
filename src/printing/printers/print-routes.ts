import type { DocumentType } from '#core/codes/printing.ts';
import { isJsonObject, readJson } from '#core/data/json.ts';
import { asObject, optional } from '#core/data/json-fields.ts';
import { routableDocuments } from '#documents/document-kinds.ts';
import { preferred } from './default-printers.ts';
import type { PrinterProfile } from './printer-profile.ts';

/** The printer for one kind of document on this device. */
export interface PrintRoute {
  readonly type: DocumentType;
  /** Undefined for the default printer. */
  readonly printerId: string | undefined;
  /** Whether the document is printed automatically after its action. If undefined, the shop's setting decides. */
  readonly autoPrint: boolean | undefined;
}

/** The last one is not on the settings page. Its print dialog remembers the chosen printer. */
const routed: readonly DocumentType[] = [...routableDocuments, 'customer_payment_receipt'];

/**
 * Reads the stored routes. If any of them is invalid, all are dropped, and every document goes to its default printer.
 */
export function readRoutes(text: string): PrintRoute[] {
  const stored = readJson(text);
  if (!isJsonObject(stored)) return [];
  try {
    return routed.flatMap((type) => {
      const route = stored[type];
      if (!isJsonObject(route)) return [];
      const fields = asObject(route);
      return {
        type,
        printerId: optional(fields, 'printer_id', 'text'),
        autoPrint: optional(fields, 'auto_print', 'flag'),
      };
    });
  } catch {
    return [];
  }
}

export function writeRoutes(routes: readonly PrintRoute[]): string {
  const entries = routes.map(({ type, printerId = null, autoPrint = null }) => {
    return [type, { printer_id: printerId, auto_print: autoPrint }];
  });
  return JSON.stringify(Object.fromEntries(entries));
}

/** The routes for a device that has none yet. Printers that were set to print after each intake keep doing so. */
export function firstRoutes(printers: readonly PrinterProfile[]): PrintRoute[] {
  const automatic = [
    ['item_label', 'label'],
    ['intake_receipt', 'receipt'],
  ] as const;
  return automatic.flatMap(([type, role]) => {
    const printer = preferred(printers.filter((one) => one.role === role && one.autoPrintOnIntake));
    return printer ? { type, printerId: printer.id, autoPrint: true } : [];
  });
}

/** Replaces the route for a document. A route without any choice is removed. */
export function withRoute(routes: readonly PrintRoute[], route: PrintRoute): PrintRoute[] {
  const others = routes.filter(({ type }) => type !== route.type);
  return isEmpty(route) ? others : [...others, route];
}

/** Removes a printer from all routes. The choice whether to print automatically stays. */
export function withoutPrinter(routes: readonly PrintRoute[], printerId: string): PrintRoute[] {
  return routes
    .map((route) => (route.printerId === printerId ? { ...route, printerId: undefined } : route))
    .filter((route) => !isEmpty(route));
}

function isEmpty({ printerId, autoPrint }: PrintRoute): boolean {
  return printerId === undefined && autoPrint === undefined;
}
