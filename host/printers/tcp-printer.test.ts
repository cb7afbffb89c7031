/*
 * Checks sending to network printers against real TCP servers on this machine that play the
 * printer. These servers hang up early, stop reading, refuse connections or reset them, and the
 * tests look at what the sender reports and which bytes arrived. Several tests depend on the
 * delays in tcp-printer.ts, so a changed constant there may need other numbers here.
 */
import { once } from 'node:events';
import { type AddressInfo, createServer, type ServerOpts, type Socket } from 'node:net';
import { buffer } from 'node:stream/consumers';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { Worker } from 'node:worker_threads';
import { expect, it, onTestFinished } from 'vitest';
import { openPage, testHost } from '../test-host.ts';
import { sendToPrinter } from './tcp-printer.ts';

/**
 * Port 0 lets the system choose a free port, which is known only once the server listens. The
 * server stops accepting connections when the test finishes.
 */
async function listen(take: (socket: Socket) => unknown, options: ServerOpts = {}): Promise<string> {
  const server = createServer(options, take).listen(0, '127.0.0.1');
  onTestFinished(() => void server.close());
  await once(server, 'listening');
  return `127.0.0.1:${(server.address() as AddressInfo).port}`;
}

it('prints on a stored printer by its id, and on one that is tried out by its address', async () => {
  const received: Promise<Buffer>[] = [];
  // The promise of each connection resolves with all its bytes once the sender closes its side.
  const address = await listen((socket) => received.push(buffer(socket)));
  const { preferences, printers } = await openPage(await testHost());
  const stored = {
    id: 'P1',
    name: 'Comptoir',
    role: 'receipt',
    connection: 'network',
    address,
    language: 'escpos',
  };
  await preferences.write('printing.printers', JSON.stringify([stored]));
  // The id decides alone: this address could not be connected to, and yet the bytes arrive. Below,
  // an unknown id is refused although its address works.
  await printers.network!.send({ id: 'P1', address: 'is not asked for' }, new Uint8Array([1, 2, 3]));
  await printers.network!.send({ address }, new Uint8Array([4]));
  expect(await Promise.all(received)).toEqual([Buffer.from([1, 2, 3]), Buffer.from([4])]);
  await expect(printers.network!.send({ id: 'P2', address }, new Uint8Array([5]))).rejects.toThrow('no such');
});

it('says when a printer is out of reach, or was lost in the middle', async () => {
  const { printers } = await openPage(await testHost());
  const cutOff = await listen((socket) => socket.once('data', () => socket.destroy()));
  // With this many bytes the write is still under way when the printer hangs up at the first data.
  const send = (address: string) => printers.network!.send({ address }, new Uint8Array(8_000_000));
  const failure = { name: 'PrinterTransportException' };
  await expect(send(cutOff)).rejects.toMatchObject({
    ...failure,
    message: expect.stringContaining('write to'),
  });
  // A refused connection is tried again every 500 ms for 5 seconds, so this line takes about that
  // long.
  await expect(send('127.0.0.1:1')).rejects.toMatchObject(failure);
  await expect(send('127.0.0.1:99999')).rejects.toMatchObject(failure);
});

it('leaves with a printer that is out of paper what it prints once it has some', async () => {
  const waiting: Socket[] = [];
  const address = await listen((socket) => waiting.push(socket), { pauseOnConnect: true });
  // This resolves although the printer has read nothing, as the system's buffers take in a
  // megabyte. Closing must then be orderly: a reset would throw away what is still unread.
  await sendToPrinter(address, new Uint8Array(1_000_000));
  expect(await buffer(waiting[0]!)).toHaveLength(1_000_000);
});

it('takes it for printed when the printer hangs up after the last byte', async () => {
  const whole = 20_000;
  const address = await listen((socket) => {
    let taken = 0;
    socket.on('data', ({ length }) => {
      taken += length;
      // The sender sees the hang-up and writes a carriage return to learn whether the connection
      // still takes bytes. That makes 20,001 taken, so the printer does not end a second time.
      if (taken === whole) socket.end();
    });
  });
  await sendToPrinter(address, new Uint8Array(whole));
});

it('waits for a printer that hangs up while it is busy with a long ticket, and prints once', async () => {
  const received: Promise<Buffer>[] = [];
  let isBusy = true;
  const address = await listen((socket) => {
    if (isBusy) socket.destroy();
    else received.push(buffer(socket));
  });
  // With no time to wait, the first hang-up within 50 ms is already final.
  await expect(sendToPrinter(address, new Uint8Array([1]), { busyFor: 0 })).rejects.toThrow('busy');
  setTimeout(() => {
    isBusy = false;
  }, 1200);
  // Attempts follow about every 500 ms, so the fourth, at about 1500 ms, finds the printer free.
  // The earlier ones got no bytes, which is why exactly one job is received.
  await sendToPrinter(address, new Uint8Array([2]));
  expect(await Promise.all(received)).toEqual([Buffer.from([2])]);
});

it('waits for a printer that is just starting, and refuses connections until then', async () => {
  const received: Promise<Buffer>[] = [];
  const printer = createServer((socket) => received.push(buffer(socket))).listen(0, '127.0.0.1');
  onTestFinished(() => void printer.close());
  await once(printer, 'listening');
  const { port } = printer.address() as AddressInfo;
  // Listening and closing again yields a port number that refuses connections until the printer
  // starts on it.
  await new Promise((done) => printer.close(done));
  setTimeout(() => printer.listen(port, '127.0.0.1'), 1200);
  await sendToPrinter(`127.0.0.1:${port}`, new Uint8Array([1]));
  expect(await Promise.all(received)).toEqual([Buffer.from([1])]);
});

it('says that a printer hung up without reading, as it noticed late that it was busy', async () => {
  // 100 ms is too late for the busy sign, which is awaited for 50 ms, but still within the 150 ms
  // that the connection is watched after the last bytes.
  const address = await listen((socket) => setTimeout(() => socket.destroy(), 100), { pauseOnConnect: true });
  await expect(sendToPrinter(address, new Uint8Array(5000))).rejects.toThrow('write to');
});

it('leaves nothing on its way to a printer that takes no more, as all of it is sent again', async () => {
  const waiting: Socket[] = [];
  const address = await listen((socket) => waiting.push(socket), { pauseOnConnect: true });
  // 50 MB are more than the system's buffers hold, so the write stalls, and 100 ms without
  // progress end it.
  const sent = sendToPrinter(address, new Uint8Array(50_000_000), { stalledAfter: 100 });
  await expect(sent).rejects.toThrow('takes nothing more');
  // With paper again, the printer prints only what it had accepted, not the megabytes that were waiting in this system.
  let printed = 0;
  // The connection may end with an error or without, depending on the version of Node.js.
  const printer = waiting[0]!
    .on('error', () => {})
    .on('data', ({ length }) => {
      printed += length;
    });
  printer.resume();
  await new Promise((done) => printer.once('close', done));
  expect(printed).toBeGreaterThan(0);
  expect(printed).toBeLessThan(1_000_000);
});

/** Accepts everything, and resets the connection when `step` says so. */
const printerThatIsLost = `
  const { parentPort, workerData: step } = require('node:worker_threads');
  const server = require('node:net').createServer((socket) => socket.once('data', () => {
    Atomics.store(step, 0, 1);
    Atomics.wait(step, 0, 1);
    socket.resetAndDestroy();
    Atomics.store(step, 0, 3);
    Atomics.notify(step, 0);
  }));
  server.listen(0, '127.0.0.1', () => parentPort.postMessage(server.address().port));
`;

it('says that a printer was lost also when this device was busy with something else then', async () => {
  // The number both threads share: 0 at first, 1 when the printer has the data, 2 when it may
  // reset the connection, 3 when it has done so.
  const step = new Int32Array(new SharedArrayBuffer(4));
  const printer = new Worker(printerThatIsLost, { eval: true, workerData: step });
  onTestFinished(async () => void (await printer.terminate()));
  const [port] = await once(printer, 'message');
  const sent = sendToPrinter(`127.0.0.1:${port}`, new Uint8Array([1]));
  // The handler is attached before this thread blocks, so the rejection is never without one.
  const failed = expect(sent).rejects.toThrow('write to');
  // Blocking here instead would keep this thread from connecting and sending, and the printer
  // would never get to 1.
  while (Atomics.load(step, 0) !== 1) await nextTurn();
  Atomics.store(step, 0, 2);
  Atomics.notify(step, 0);
  // Blocks this thread for longer than the connection is watched after the last bytes.
  Atomics.wait(step, 0, 2, 5000);
  // Nobody changes the 3, so this waits the full 300 ms, twice the 150 ms of the sender's timer.
  // Timer and reset are then both due when this thread goes on, and the reset must still be
  // noticed.
  Atomics.wait(step, 0, 3, 300);
  await failed;
});
