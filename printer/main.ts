import { startPrinter } from './start-printer.ts';

// The built program, which runs beside the app in the same process.
const { address } = await startPrinter();
console.log(`Try-out printer: ${address}`);
