import { once } from 'node:events';
import { createServer as createWebServer } from 'node:http';
import { type AddressInfo, createServer, type Server, type Socket } from 'node:net';
import { getRequestListener } from '@hono/node-server';
import { cutOff, type Print, printJob } from './print-job.ts';
import { printerPage } from './printer-page.ts';

/** With `breaks`, the printer prints the beginning of a job and then closes the connection. */
export type Power = 'on' | 'off' | 'breaks';

export interface TryOutPrinter {
  /** The address for the app's printer settings, and for a browser that shows the prints. */
  readonly address: string;
  /** In order, the latest last. */
  readonly prints: readonly Print[];
  power: Power;
  close(): Promise<void>;
}

const KEPT = 50;

/** A simulated printer for receipts and labels, which shows its prints in a browser. Only this machine can reach it. */
export async function startPrinter(
  port = Number(process.env.TOLVANIX_PRINTER_PORT ?? 9100),
): Promise<TryOutPrinter> {
  const prints: Print[] = [];
  const sockets = new Set<Socket>();
  const server = createServer({ allowHalfOpen: true }, (socket) => {
    sockets.add(socket);
    socket.on('error', () => {}).on('close', () => sockets.delete(socket));
    socket.once('data', (start) => {
      // Browsers use the same port as print jobs.
      if (/^(GET|POST|HEAD) /.test(start.toString('latin1', 0, 5))) {
        socket.pause().unshift(start);
        web.emit('connection', socket);
        socket.resume();
      } else receive(socket, start);
    });
  });

  function receive(socket: Socket, start: Buffer): void {
    if (printer.power !== 'on') {
      const beginning = start.subarray(0, start.length / 2);
      // The print appears after the sender has noticed the broken connection.
      if (printer.power === 'breaks') setTimeout(() => add(printJob(beginning).map(cutOff)), 50);
      socket.resetAndDestroy();
      return;
    }
    const parts = [start];
    socket.on('data', (part) => parts.push(part));
    socket.on('end', () => {
      add(printJob(Buffer.concat(parts)));
      socket.end();
    });
  }

  function add(more: readonly Print[]): void {
    prints.push(...more.slice(-KEPT));
    prints.splice(0, prints.length - KEPT);
  }

  const printer: TryOutPrinter = {
    address: `127.0.0.1:${await listen(server, port)}`,
    prints,
    power: 'on',
    async close() {
      if (!server.listening) return;
      const closed = once(server, 'close');
      server.close();
      for (const socket of sockets) socket.destroy();
      await closed;
    },
  };
  const web = createWebServer(getRequestListener(printerPage(printer).fetch));
  return printer;
}

/** Takes another port if a different program uses this one. */
async function listen(server: Server, port: number): Promise<number> {
  try {
    server.listen(port, '127.0.0.1');
    await once(server, 'listening');
    return (server.address() as AddressInfo).port;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE' || port === 0) throw error;
    return listen(server, 0);
  }
}
