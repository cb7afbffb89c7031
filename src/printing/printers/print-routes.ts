import type { DocumentType } from '#core/codes/printing.ts';
import { isJsonObject, readJson } from '#core/data/json.ts';
import { asObject, optional } from '#core/data/json-fields.ts';
import { routableDocuments } from '#documents/document-kinds.ts';
import { preferred } from './default-printers.ts';
import type { PrinterProfile } from './printer-profile.ts';

/** Where this device prints one kind of document. */
export interface PrintRoute {
  readonly type: DocumentType;
  /** None leaves it to the default printer. */
  readonly printerId: string | undefined;
  /** Whether it comes out by itself after the action that it belongs to; the shop's settings decide while unset. */
  readonly autoPrint: boolean | undefined;
}

/** The last has no row on the routing page: its print dialog keeps the printer that was chosen there. */
const routed: readonly DocumentType[] = [...routableDocuments, 'customer_payment_receipt'];

/** The routes in a stored text. One that cannot be read whole reads as none, and every document goes to its default. */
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

/** What a device begins with: the printers that were set up to print after an intake go on doing so. */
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

/** The routes with this one in the place of its type's; one that decides nothing is left out. */
export function withRoute(routes: readonly PrintRoute[], route: PrintRoute): PrintRoute[] {
  const others = routes.filter(({ type }) => type !== route.type);
  return isEmpty(route) ? others : [...others, route];
}

/** The routes once a printer is gone. Whether a document prints by itself outlives its printer. */
export function withoutPrinter(routes: readonly PrintRoute[], printerId: string): PrintRoute[] {
  return routes
    .map((route) => (route.printerId === printerId ? { ...route, printerId: undefined } : route))
    .filter((route) => !isEmpty(route));
}

function isEmpty({ printerId, autoPrint }: PrintRoute): boolean {
  return printerId === undefined && autoPrint === undefined;
}
