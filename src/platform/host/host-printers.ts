/*
 * Passes print jobs to the host as HTTP posts, and asks it for the printers it finds. Status 502
 * becomes the transport error that Bluetooth printing also throws, so callers can treat both
 * alike.
 */
import { type PrinterSocket, PrinterTransportException } from '../printer-socket.ts';
import { pageHeader, printersPath } from './protocol.ts';

/** Printers that the host reaches over the network. It knows the addresses of the saved ones. */
export function hostPrinters(fetchFromHost: typeof fetch, page: string): PrinterSocket {
  const headers = { [pageHeader]: page };
  return {
    async send({ id, address }, bytes) {
      // With an id, the address is left out, and the host uses its own.
      const query = new URLSearchParams(id === undefined ? { address } : { id });
      const request = { method: 'POST', headers, body: bytes.slice() };
      const response = await fetchFromHost(`${printersPath}?${query}`, request);
      if (response.status === 502) throw new PrinterTransportException(await response.text());
      if (!response.ok) throw new Error(await response.text());
    },
    async find() {
      const response = await fetchFromHost(printersPath, { headers });
      if (!response.ok) throw new Error(await response.text());
      return response.json();
    },
  };
}
