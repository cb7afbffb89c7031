import { doJobs } from '#platform/run-in-worker.ts';
import { packedLines } from './packed-lines.ts';

let lines: AsyncGenerator<string[], void>;

/** The first job brings the file; each further one asks for the next lines, until there are none. */
doJobs(async (file: Uint8Array | undefined) => {
  if (file) lines = packedLines(file);
  return (await lines.next()).value;
});
