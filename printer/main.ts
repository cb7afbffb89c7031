import { startPrinter } from './start-printer.ts';

// As it is built: runs beside the app, in the same program.
const { address } = await startPrinter();
console.log(`Try-out printer: ${address}`);
