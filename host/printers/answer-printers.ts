/*
 * Answers the page's printer requests. A POST sends its body as raw bytes to one printer; other
 * methods search the network and return the result as JSON. Saved printers are looked up in the
 * preferences for each print, so a changed address counts from the next one.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { readList } from '#core/data/json.ts';
import { PrinterTransportException } from '#platform/printer-socket.ts';
import { readPrinter } from '#printing/printers/printer-profile.ts';
import { printersKey } from '#printing/printers/printers-key.ts';
import type { Preferences } from '../preferences.ts';
import { searchNetwork } from './network-search.ts';
import { sendToPrinter } from './tcp-printer.ts';

/**
 * Searches for printers, or prints the contents of the request. `?id=` names a saved printer, `?address=` one that is being
 * tried out.
 */
export async function answerPrinters(
  preferences: Preferences,
  query: URLSearchParams,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  if (request.method !== 'POST') {
    response.setHeader('content-type', 'application/json');
    response.end(JSON.stringify(await searchNetwork()));
    return;
  }
  const bytes = await buffer(request);
  try {
    const id = query.get('id');
    // An id takes precedence: if it is unknown, the address in the query is not tried instead.
    const address = id === null ? query.get('address') : await addressOf(preferences, id);
    if (!address) throw new PrinterTransportException('no such printer');
    await sendToPrinter(address, bytes);
    response.writeHead(204).end();
  } catch (error) {
    // Only failures of the printer connection become a 502 with their message for the page. Other
    // errors go on to the caller.
    if (!(error instanceof PrinterTransportException)) throw error;
    response.writeHead(502, { 'content-type': 'text/plain; charset=utf-8' }).end(error.message);
  }
}

async function addressOf(preferences: Preferences, id: string): Promise<string | undefined> {
  const printers = readList((await preferences.all())[printersKey], readPrinter);
  // A saved printer with another kind of connection counts as not found, as the bytes go out over
  // the network.
  return printers.find((printer) => printer.id === id && printer.connection === 'network')?.address;
}
