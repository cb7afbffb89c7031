import { once } from 'node:events';
import { createServer as createWebServer } from 'node:http';
import { type AddressInfo, createServer, type Server, type Socket } from 'node:net';
import { getRequestListener } from '@hono/node-server';
import { cutOff, type Print, printJob } from './print-job.ts';
import { printerPage } from './printer-page.ts';

/** `breaks`: it prints the beginning of what comes, and hangs up. */
export type Power = 'on' | 'off' | 'breaks';

export interface TryOutPrinter {
  /** What the app is told, and where a browser sees what came out. */
  readonly address: string;
  /** The latest is the last. */
  readonly prints: readonly Print[];
  power: Power;
  close(): Promise<void>;
}

const KEPT = 50;

/** A receipt and label printer that shows on the screen what it would print. Only this machine reaches it. */
export async function startPrinter(
  port = Number(process.env.TOLVANIX_PRINTER_PORT ?? 9100),
): Promise<TryOutPrinter> {
  const prints: Print[] = [];
  const sockets = new Set<Socket>();
  const server = createServer({ allowHalfOpen: true }, (socket) => {
    sockets.add(socket);
    socket.on('error', () => {}).on('close', () => sockets.delete(socket));
    socket.once('data', (start) => {
      // Browsers come to the same address as jobs.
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
      // Whoever sent it hears of the loss first.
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
    prints.push(...more);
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

/** Another program may have the port. */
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
