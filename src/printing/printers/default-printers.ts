import type { PrinterProfile } from './printer-profile.ts';

// Each role that has printers has one default among them. These rules keep it so.

/** The list with this printer in it, in the place of its former self or at the end. */
export function withPrinter(
  printers: readonly PrinterProfile[],
  printer: PrinterProfile,
): readonly PrinterProfile[] {
  const isKnown = printers.some(({ id }) => id === printer.id);
  const list = isKnown ? printers : [...printers, printer];
  return list.map((other) => {
    if (other.id === printer.id) return printer;
    const givesWay = printer.isDefault && other.isDefault && other.role === printer.role;
    return givesWay ? { ...other, isDefault: false } : other;
  });
}

/** Makes the first printer of a role without a default the default. */
export function ensureRoleDefaults(printers: readonly PrinterProfile[]): readonly PrinterProfile[] {
  const settled = new Set(printers.filter(({ isDefault }) => isDefault).map(({ role }) => role));
  return printers.map((printer) => {
    if (settled.has(printer.role)) return printer;
    settled.add(printer.role);
    return { ...printer, isDefault: true };
  });
}

/** The default, or else the first. */
export function preferred(printers: readonly PrinterProfile[]): PrinterProfile | undefined {
  return printers.find(({ isDefault }) => isDefault) ?? printers[0];
}
