/** The port of printers whose address does not contain one. */
export const printerPort = 9100;

/** Splits `192.168.1.50:9101` into host and port. */
export function parsePrinterAddress(address: string): { host: string; port: number } {
  const colon = address.lastIndexOf(':');
  const port = address.slice(colon + 1).trim();
  if (colon > 0 && /^\d+$/.test(port)) return { host: address.slice(0, colon), port: Number(port) };
  return { host: address, port: printerPort };
}
