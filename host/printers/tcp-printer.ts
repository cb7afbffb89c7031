import { once } from 'node:events';
import { connect, type Socket } from 'node:net';
import { setImmediate as nextTurn, setTimeout as pause } from 'node:timers/promises';
import { PrinterTransportException } from '#platform/printer-socket.ts';
import { parsePrinterAddress } from '#printing/printers/printer-address.ts';

const CONNECT_MS = 5000;
/** A printer without paper takes nothing more, and would keep everybody waiting. */
const STALLED_MS = 30_000;
/** How soon a lost connection shows, once the last bytes have left. */
const AFTERMATH_MS = 150;
const CLOSE_MS = 2000;

/** Sends commands to a printer, and fails unless it took them all. */
export async function sendToPrinter(
  address: string,
  bytes: Uint8Array,
  { stalledAfter = STALLED_MS } = {},
): Promise<void> {
  const { host, port } = parsePrinterAddress(address);
  const socket = await open(host, port);
  try {
    const over = endOf(socket, stalledAfter);
    const tooEarly = over.then(() => Promise.reject(new Error('the printer hung up')));
    await Promise.race([written(socket, bytes), tooEarly]);
    // Some printers reset a connection that is closed: only what happens before that tells of a loss. One that hangs up
    // by itself has all it wanted.
    await Promise.race([pause(AFTERMATH_MS), over]);
    // A busy device hears of it only after the pause.
    await Promise.race([nextTurn(), over]);
    await hangUp(socket, over);
  } catch (cause) {
    // What has not left yet must not come out later, before the next attempt.
    socket.resetAndDestroy();
    throw new PrinterTransportException(`write to ${host}:${port} failed (${cause})`);
  }
}

async function open(host: string, port: number): Promise<Socket> {
  let socket: Socket | undefined;
  try {
    // A port beyond all ports is refused right here.
    socket = connect({ host, port, noDelay: true });
    await once(socket, 'connect', { signal: AbortSignal.timeout(CONNECT_MS) });
    return socket;
  } catch (cause) {
    socket?.on('error', () => {}).destroy();
    throw new PrinterTransportException(`cannot reach ${host}:${port} (${cause})`);
  }
}

/** Settles when the printer ends the connection: in order, or else as a failure, as it is when it takes nothing more. */
function endOf(socket: Socket, stalledAfter: number): Promise<unknown> {
  const stalled = new Promise<never>((_, reject) => {
    socket.setTimeout(stalledAfter, () => reject(new Error('the printer takes nothing more')));
  });
  return Promise.race([once(socket, 'close'), stalled]);
}

function written(socket: Socket, bytes: Uint8Array): Promise<void> {
  return new Promise((resolve, reject) => {
    socket.write(bytes, (error) => (error ? reject(error) : resolve()));
  });
}

/** Gives the printer a moment to close its side: many take one connection at a time. */
async function hangUp(socket: Socket, over: Promise<unknown>): Promise<void> {
  // What the printer says is of no interest, but unread it would keep the connection open.
  socket.resume().end();
  await Promise.race([over, pause(CLOSE_MS)]).catch(() => {});
  socket.destroy();
}
