import type { PrinterProfile } from './printer-profile.ts';

// Each role with printers has exactly one default printer. These functions ensure that.

/** Adds a printer to the list, or replaces it. */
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

/** Makes the first printer of each role its default, if there is none. */
export function ensureRoleDefaults(printers: readonly PrinterProfile[]): readonly PrinterProfile[] {
  const settled = new Set(printers.filter(({ isDefault }) => isDefault).map(({ role }) => role));
  return printers.map((printer) => {
    if (settled.has(printer.role)) return printer;
    settled.add(printer.role);
    return { ...printer, isDefault: true };
  });
}

/** The default printer, or else the first. */
export function preferred(printers: readonly PrinterProfile[]): PrinterProfile | undefined {
  return printers.find(({ isDefault }) => isDefault) ?? printers[0];
}
