import { on } from 'node:events';
import { createRequire } from 'node:module';
import { setImmediate } from 'node:timers/promises';
import { pathToFileURL } from 'node:url';
import { Worker } from 'node:worker_threads';
import thread from './reading-thread.js?raw';
import { type FileFault, MOST_COLUMNS, MOST_ROWS, UnusableFile } from './table.ts';

interface RawRow {
  /** Only in workbooks, which leave out empty rows. */
  readonly index: number | undefined;
  readonly values: readonly unknown[];
}

interface Portion {
  readonly rows: readonly RawRow[];
  readonly fault?: FileFault;
  readonly isLast?: boolean;
}

const most = {
  columns: MOST_COLUMNS,
  /** With some to spare. A single cell far to the right makes the reader fill in thousands of empty ones. */
  cells: 1.1 * MOST_ROWS * MOST_COLUMNS,
  /** What a cell can hold in Excel. */
  lettersInCell: 32_767,
  /** A workbook has a text once, however many cells show it. */
  letters: MOST_ROWS * 2_000,
};

const LONGEST_WAIT = 30_000;

/**
 * Reads the rows of a file in a thread of its own. Some files of a few kilobytes take minutes and gigabytes to read: the
 * others who use the server do not notice, and the thread ends at a limit.
 */
export async function* readApart(
  library: 'hucre/xlsx' | 'hucre/csv',
  file: string | Uint8Array,
  options: object,
): AsyncGenerator<RawRow> {
  const address = pathToFileURL(createRequire(import.meta.url).resolve(library)).href;
  const worker = new Worker(new URL(`data:text/javascript,${encodeURIComponent(thread)}`), {
    workerData: { library: address, file, options, most },
    resourceLimits: { maxOldGenerationSizeMb: 1024 },
  });
  try {
    const signal = AbortSignal.timeout(LONGEST_WAIT);
    for await (const [portion] of on(worker, 'message', { signal })) {
      const { rows, fault, isLast } = portion as Portion;
      yield* rows;
      // Others are answered between two portions, also if many have arrived.
      await setImmediate();
      if (fault) throw new UnusableFile(fault);
      if (isLast) return;
    }
  } catch (error) {
    const { name, code } = error as NodeJS.ErrnoException;
    const isLimit = name === 'AbortError' || code === 'ERR_WORKER_OUT_OF_MEMORY';
    throw isLimit ? new UnusableFile('too_large', error) : error;
  } finally {
    await worker.terminate();
  }
}
