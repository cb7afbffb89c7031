import { once } from 'node:events';
import { connect, type Socket } from 'node:net';
import { setImmediate as nextTurn, setTimeout as pause } from 'node:timers/promises';
import { PrinterTransportException } from '#platform/printer-socket.ts';
import { parsePrinterAddress } from '#printing/printers/printer-address.ts';

const CONNECT_MS = 5000;
/** Many printers serve one device at a time, and hang up on others this soon. */
const BUSY_SIGN_MS = 50;
/** How long such a printer may be busy with a long ticket. */
const BUSY_MS = 8000;
/** The pause before a printer that was busy or refused is asked again. */
const ASKED_AGAIN_MS = 500;
/** A printer without paper accepts nothing more, and would keep the user waiting. */
const STALLED_MS = 30_000;
/** How soon after the last bytes a lost connection is noticed. */
const AFTERMATH_MS = 150;
const CLOSE_MS = 2000;

/** Sends commands to a printer. Throws unless it accepted all of them. */
export async function sendToPrinter(
  address: string,
  bytes: Uint8Array,
  { stalledAfter = STALLED_MS, busyFor = BUSY_MS } = {},
): Promise<void> {
  const { host, port } = parsePrinterAddress(address);
  const socket = await openOnceFree(host, port, busyFor);
  try {
    const over = endOf(socket, stalledAfter);
    await Promise.race([written(socket, bytes), over]);
    // Some printers reset the connection when it is closed, so only errors before that mean a loss.
    await Promise.race([pause(AFTERMATH_MS), over]);
    // On a busy device, the news may only be processed after the pause.
    await Promise.race([nextTurn(), over]);
    // A printer that hangs up first has either read everything, or was busy with another job and has read nothing. In that case
    // this connection takes no more bytes. No printer language minds a carriage return.
    if (socket.readableEnded) await Promise.race([written(socket, '\r'), over]);
    await hangUp(socket, over);
  } catch (cause) {
    // Otherwise, data still waiting here could be printed later, before the next attempt.
    socket.resetAndDestroy();
    throw new PrinterTransportException(`write to ${host}:${port} failed (${cause})`);
  }
}

/** Connects to a printer that stays on the line. One that is busy gets no bytes yet, so nothing is printed twice. */
async function openOnceFree(host: string, port: number, busyFor: number): Promise<Socket> {
  const givesUpAt = performance.now() + busyFor;
  for (;;) {
    const socket = await open(host, port);
    const hangsUp = once(socket, 'end').then(
      () => true,
      () => true,
    );
    if (!(await Promise.race([hangsUp, pause(BUSY_SIGN_MS, false)]))) return socket;
    socket.destroy();
    if (performance.now() >= givesUpAt) {
      throw new PrinterTransportException(`${host}:${port} is busy with another job`);
    }
    await pause(ASKED_AGAIN_MS);
  }
}

/** A printer that is just starting refuses connections. It gets as long as one that does not answer. */
async function open(host: string, port: number, givesUpAt = performance.now() + CONNECT_MS): Promise<Socket> {
  let socket: Socket | undefined;
  try {
    // `connect` throws at once for an impossible port number.
    socket = connect({ host, port, noDelay: true, allowHalfOpen: true });
    await once(socket, 'connect', { signal: AbortSignal.timeout(CONNECT_MS) });
    // What a printer answers is ignored, but it must be read to notice that the printer hangs up.
    return socket.resume();
  } catch (cause) {
    socket?.on('error', () => {}).destroy();
    const isRefused = (cause as NodeJS.ErrnoException).code === 'ECONNREFUSED';
    if (isRefused && performance.now() < givesUpAt) {
      await pause(ASKED_AGAIN_MS);
      return open(host, port, givesUpAt);
    }
    throw new PrinterTransportException(`cannot reach ${host}:${port} (${cause})`);
  }
}

/** Resolves when both sides have closed the connection. Rejects after an error, and when the printer accepts nothing more. */
function endOf(socket: Socket, stalledAfter: number): Promise<unknown> {
  const stalled = new Promise<never>((_, reject) => {
    socket.setTimeout(stalledAfter, () => reject(new Error('the printer takes nothing more')));
  });
  return Promise.race([once(socket, 'close'), stalled]);
}

function written(socket: Socket, bytes: Uint8Array | string): Promise<void> {
  return new Promise((resolve, reject) => {
    socket.write(bytes, (error) => (error ? reject(error) : resolve()));
  });
}

/** Gives the printer a moment to close the connection, as many accept only one at a time. */
async function hangUp(socket: Socket, over: Promise<unknown>): Promise<void> {
  socket.end();
  await Promise.race([over, pause(CLOSE_MS)]).catch(() => {});
  socket.destroy();
}
