import { parentPort, workerData } from 'node:worker_threads';

// Runs in a thread of its own: see `read-apart.ts`.

const PORTION = 500;

const { library, file, options, most } = workerData;

let rows = [];
// No `await` out here: ending a thread whose module still waits can crash Node.js, and the server with it.
void read().then((fault) => parentPort.postMessage({ rows, fault, isLast: true }));

/** Returns why the file cannot be read to its end. */
async function read() {
  const { streamXlsxRows, streamCsvRows } = await import(library);
  let cells = 0;
  let letters = 0;
  for await (const row of (streamXlsxRows ?? streamCsvRows)(file, options)) {
    const values = Array.isArray(row) ? row : row.values;
    cells += 1 + values.length;
    for (const value of values) {
      if (typeof value !== 'string') continue;
      if (value.length > most.lettersInCell) return 'long_cell';
      letters += value.length;
    }
    if (cells > most.cells || letters > most.letters) return 'too_large';
    rows.push({ index: row.index, values: values.slice(0, most.columns) });
    if (rows.length < PORTION) continue;
    parentPort.postMessage({ rows });
    rows = [];
  }
  return undefined;
}
