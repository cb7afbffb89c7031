import { doJobs } from '#platform/run-in-worker.ts';
import { packedLines } from './packed-lines.ts';

let lines: AsyncGenerator<string[], void>;

/** Gets the file first, and is then asked for the next lines until there are none. */
doJobs(async (file: Uint8Array | undefined) => {
  if (file) lines = packedLines(file);
  return (await lines.next()).value;
});
