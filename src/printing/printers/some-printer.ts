/*
 * Completes the given facts to a full profile, by default a network receipt printer. They are
 * spread last, so they win.
 */
import { type PrinterProfile, usualPrinter } from './printer-profile.ts';

/** A printer for tests and samples. */
export function somePrinter(facts: Partial<PrinterProfile> = {}): PrinterProfile {
  const id = facts.id ?? 'P1';
  const network = { role: 'receipt', connection: 'network', language: 'escpos' } as const;
  return { ...usualPrinter, ...network, id, name: `Printer ${id}`, address: `192.168.1.50/${id}`, ...facts };
}
