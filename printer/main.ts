import { startPrinter } from './start-printer.ts';

// A program of its own, so that the app goes on whatever is sent to the printer. It ends with the process that started it.
process.once('disconnect', () => process.exit());
if (process.connected === false) process.exit();
const { address } = await startPrinter();
console.log(`Try-out printer: ${address}`);
