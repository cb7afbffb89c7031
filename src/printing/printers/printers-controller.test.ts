/*
 * Tests the printers and routes of a device from the stored text up to the resolver's answer. Each
 * test builds its own device with `device()`, changes it through the controller, and then looks at
 * the providers or at the raw preferences. The last test needs no device and checks only the
 * choice of a paper size.
 */
import { expect, it } from 'vitest';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { Container, override } from '#core/providers/index.ts';
import { memoryPreferencesStore } from '#platform/preferences-store.ts';
import { printerJson } from './printer-profile.ts';
import { sizeForPrinter } from './printer-resolver.ts';
import {
  printerResolverProvider,
  printersControllerProvider,
  printersProvider,
} from './printers-controller.ts';
import { somePrinter } from './some-printer.ts';

/**
 * Builds a device whose preferences already hold `entries`. The values are turned into JSON first,
 * because the store keeps texts.
 */
function device(entries: Record<string, unknown> = {}) {
  const stored = Object.entries(entries).map(([key, value]) => [key, JSON.stringify(value)]);
  const preferences = memoryPreferencesStore(Object.fromEntries(stored));
  const container = new Container([override(preferencesStoreProvider, () => preferences)]);
  const routes = () => JSON.parse(preferences.read('printing.routes') ?? 'null');
  const defaults = () => {
    return container.read(printersProvider).flatMap(({ id, isDefault }) => (isDefault ? id : []));
  };
  // Read anew on each call, because a resolver keeps the lists that it was built with and a change
  // leads to a new one.
  const resolver = () => container.read(printerResolverProvider);
  return {
    preferences,
    container,
    controller: container.read(printersControllerProvider),
    routes,
    defaults,
    resolver,
  };
}

const counter = somePrinter({ id: 'counter' });
const bench = somePrinter({ id: 'bench' });
const labels = somePrinter({ id: 'labels', role: 'label', language: 'tspl', labelSize: '62x38' });
const office = somePrinter({ id: 'office', role: 'a4', connection: 'systemDialog', language: 'pdf' });

it('keeps one default printer for each use', async () => {
  const { controller, defaults } = device();
  // The three saves start together without waiting for each other. Each must still build on the
  // list that the one before it left, or printers would be lost.
  await Promise.all([counter, bench, labels].map((printer) => controller.save(printer)));
  expect(defaults()).toEqual(['counter', 'labels']);
  // This leaves the receipt printers without a default for a moment, so the first of them, which
  // is `counter` again, gets the role back.
  await controller.save({ ...counter, isDefault: false });
  expect(defaults()).toEqual(['counter', 'labels']);
  await controller.setDefault('bench');
  expect(defaults()).toEqual(['bench', 'labels']);
  await controller.remove('bench');
  expect(defaults()).toEqual(['counter', 'labels']);
});

it('reads what it wrote, fills in what older versions did not write, and loses nothing that it cannot read', async () => {
  const { id, name, role, connection, address, language } = counter;
  // Only the fields without a fallback. The rest comes from `usualPrinter`, on which `somePrinter`
  // is based too, so the result equals `counter`.
  const brief = { id, name, role, connection, address, language };
  expect(
    device({ 'printing.printers': [brief, printerJson(labels)] }).container.read(printersProvider),
  ).toEqual([counter, labels]);
  // One unknown role makes the whole list unreadable, including the valid first printer.
  const damaged = device({ 'printing.printers': [brief, { ...brief, role: 'fax' }] });
  expect(damaged.container.read(printersProvider)).toEqual([]);
  await damaged.controller.save(labels);
  expect(damaged.preferences.read('printing.printers.unreadable')).toContain('fax');
});

it('sends each document to its printer, or to the default of its paper', async () => {
  const { controller, resolver, routes } = device({ 'printing.routes': {} });
  for (const printer of [counter, bench, office]) await controller.save(printer);
  await controller.setRoute({ type: 'invoice', printerId: 'bench', autoPrint: undefined });
  await controller.setRoute({ type: 'customer_payment_receipt', printerId: 'bench', autoPrint: undefined });
  // Unlike the two routes before, this one also holds a choice about automatic printing. It
  // therefore outlives the removal of `bench`, only without its printer.
  await controller.setRoute({ type: 'quote', printerId: 'bench', autoPrint: false });
  expect(resolver().printerFor('invoice', 'thermal')?.id).toBe('bench');
  // `bench` prints receipts, but a page needs a printer with the role `a4`, so the chosen printer
  // is passed over.
  expect(resolver().printerFor('invoice', 'page')?.id).toBe('office');
  expect(resolver().printerFor('item_label', 'label')).toBeUndefined();
  await controller.remove('bench');
  expect(routes()).toEqual({ quote: { printer_id: null, auto_print: false } });
  expect(resolver().printerFor('customer_payment_receipt', 'thermal')?.id).toBe('counter');
});

it('begins with the printers that were set up for intakes, and never again', async () => {
  // Both printers print after intakes. The second wins although it comes later, because it is the
  // default.
  const automatic = [labels, { ...labels, id: 'second', isDefault: true }];
  const printers = automatic.map((printer) => printerJson({ ...printer, autoPrintOnIntake: true }));
  const known = device({ 'printing.printers': printers });
  expect(known.resolver().routeFor('item_label')).toEqual({
    type: 'item_label',
    printerId: 'second',
    autoPrint: true,
  });
  const fresh = device();
  // The order matters: asking the resolver is what stores the first routes, here an empty object.
  // Before that, `routes()` would be null.
  expect([fresh.resolver().routeFor('item_label').printerId, fresh.routes()]).toEqual([undefined, {}]);
  // The number 7 is no valid printer id, so the valid route for invoices is dropped as well.
  const unreadable = device({
    'printing.routes': { quote: { printer_id: 7 }, invoice: { printer_id: 'a' } },
  });
  expect(unreadable.resolver().routeFor('invoice').printerId).toBeUndefined();
});

// Each row holds the printer's facts, the offered sizes, the preferred size and the expected one.
// A width of 72 is above 58 and counts as an 80mm roll. A sheet printer has no size of its own, so
// it takes the first offered sheet, or the preferred size if none fits.
it.each([
  [{ paperWidthMm: 58 }, ['80mm', '58mm', 'a5'], 'a5', '58mm'],
  [{ paperWidthMm: 72 }, ['80mm', '58mm'], '58mm', '80mm'],
  [{ role: 'a4' }, ['80mm', '58mm', 'a5', 'a4'], '80mm', 'a5'],
  [{ role: 'a4' }, ['80mm', '58mm'], '80mm', '80mm'],
  [{ role: 'label', labelSize: '40x30' }, ['50x25', '40x30'], '50x25', '40x30'],
  [{ role: 'label', labelSize: '50x25' }, ['50x25', 'custom'], 'custom', 'custom'],
] as const)('chooses the size for a printer like %j among %j', (facts, offered, preferred, size) => {
  expect(sizeForPrinter(somePrinter(facts), offered, preferred)).toBe(size);
});
