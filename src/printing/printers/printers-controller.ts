/*
 * Keeps the printers of the device and the routes of its documents, both in the preferences and in
 * provider state. The controller computes a new list from the current state, stores it and only
 * then sets the state. The resolver watches both states, so its answers follow each change.
 */
import { oneByOne } from '#core/data/one-by-one.ts';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { type Ref, service, state } from '#core/providers/index.ts';
import { ensureRoleDefaults, withPrinter } from './default-printers.ts';
import {
  firstRoutes,
  type PrintRoute,
  readRoutes,
  withoutPrinter,
  withRoute,
  writeRoutes,
} from './print-routes.ts';
import { type PrinterProfile, printerJson, readPrinter } from './printer-profile.ts';
import { PrinterResolver } from './printer-resolver.ts';
import { printersKey } from './printers-key.ts';
import { type StoredList, storedList } from './stored-list.ts';

// Printers belong to the device. They are never synced.

const routesKey = 'printing.routes';

const printerStoreProvider = service('printerStore', (ref) =>
  storedList(ref.read(preferencesStoreProvider), printersKey, { read: readPrinter, write: printerJson }),
);

/** The printers of this device, in the order in which they were added. */
export const printersProvider = state('printers', (ref): readonly PrinterProfile[] =>
  ref.read(printerStoreProvider).load(),
);

/**
 * Stored routes win, even if they are empty or unreadable. Only a device without the entry derives
 * them from its printers, and the result is written at once, so that this happens a single time.
 * The printers are read, not watched: a later change to them does not start this again.
 */
const printRoutesProvider = state('printRoutes', (ref): readonly PrintRoute[] => {
  const store = ref.read(preferencesStoreProvider);
  const stored = store.read(routesKey);
  if (stored !== undefined) return readRoutes(stored);
  const routes = firstRoutes(ref.read(printersProvider));
  void store.write(routesKey, writeRoutes(routes));
  return routes;
});

export const printerResolverProvider = service(
  'printerResolver',
  (ref) => new PrinterResolver(ref.watch(printersProvider), ref.watch(printRoutesProvider)),
);

/**
 * Adds, changes and removes printers, and chooses what they print.
 *
 *     await container.read(printersControllerProvider).save({ ...usualPrinter, id: newId(), name: 'Comptoir', … });
 */
export const printersControllerProvider = service('printersController', (ref) => new PrintersController(ref));

class PrintersController {
  readonly #ref: Pick<Ref, 'read' | 'set'>;
  readonly #store: StoredList<PrinterProfile>;
  /**
   * One queue for printers and routes, so that changes started together do not overwrite each
   * other.
   */
  readonly #inTurn = oneByOne();

  constructor(ref: Pick<Ref, 'read' | 'set'>) {
    this.#ref = ref;
    this.#store = ref.read(printerStoreProvider);
  }

  /**
   * The defaults are settled after the printer is in the list. The first printer of a role thus
   * becomes its default, and a role that loses its default printer gets another.
   */
  save(printer: PrinterProfile): Promise<void> {
    return this.#change((printers) => ensureRoleDefaults(withPrinter(printers, printer)));
  }

  /**
   * An unknown id leaves the printers as they are.
   */
  setDefault(printerId: string): Promise<void> {
    return this.#change((printers) => {
      const printer = printers.find(({ id }) => id === printerId);
      return printer ? withPrinter(printers, { ...printer, isDefault: true }) : printers;
    });
  }

  /** Removes a printer. Its documents then go to the default printer. */
  async remove(printerId: string): Promise<void> {
    // Between the two steps a route may still name the removed printer. The resolver does not find
    // it then and falls back to the default.
    await this.#change((printers) => ensureRoleDefaults(printers.filter(({ id }) => id !== printerId)));
    await this.#changeRoutes((routes) => withoutPrinter(routes, printerId));
  }

  setRoute(route: PrintRoute): Promise<void> {
    return this.#changeRoutes((routes) => withRoute(routes, route));
  }

  #change(next: (printers: readonly PrinterProfile[]) => readonly PrinterProfile[]): Promise<void> {
    return this.#inTurn(async () => {
      // Read inside the queued task, not before it, so that `next` sees the result of earlier
      // changes.
      const printers = next(this.#ref.read(printersProvider));
      // Stored first: if this fails, the state still shows the former printers.
      await this.#store.save(printers);
      this.#ref.set(printersProvider, printers);
    });
  }

  #changeRoutes(next: (routes: readonly PrintRoute[]) => readonly PrintRoute[]): Promise<void> {
    return this.#inTurn(async () => {
      const routes = next(this.#ref.read(printRoutesProvider));
      await this.#ref.read(preferencesStoreProvider).write(routesKey, writeRoutes(routes));
      this.#ref.set(printRoutesProvider, routes);
    });
  }
}
