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
export async function sendToPrinter(address: string, bytes: Uint8Array): Promise<void> {
  const { host, port } = parsePrinterAddress(address);
  const socket = await open(host, port);
  try {
    const lost = failureOf(socket);
    await Promise.race([written(socket, bytes), lost]);
    // Some printers reset a connection that is closed: only what happens before that tells of a loss.
    await Promise.race([pause(AFTERMATH_MS), lost]);
    // A busy device hears of it only after the pause.
    await Promise.race([nextTurn(), lost]);
    await hangUp(socket);
  } catch (cause) {
    throw new PrinterTransportException(`write to ${host}:${port} failed (${cause})`);
  } finally {
    socket.destroy();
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

/** Settles only when the connection is lost. */
function failureOf(socket: Socket): Promise<never> {
  const lost = new Promise<never>((_, reject) => {
    socket.on('error', reject);
    socket.on('close', () => reject(new Error('the printer hung up')));
    socket.setTimeout(STALLED_MS, () => reject(new Error('the printer takes nothing more')));
  });
  lost.catch(() => {});
  return lost;
}

function written(socket: Socket, bytes: Uint8Array): Promise<void> {
  return new Promise((resolve, reject) => {
    socket.write(bytes, (error) => (error ? reject(error) : resolve()));
  });
}

/** Gives the printer a moment to close its side: many take one connection at a time. */
async function hangUp(socket: Socket): Promise<void> {
  const closed = once(socket, 'close').catch(() => {});
  // What the printer says is of no interest, but unread it would keep the connection open.
  socket.resume().end();
  await Promise.race([closed, pause(CLOSE_MS)]);
}
