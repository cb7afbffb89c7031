import { measureDatabase } from './database.ts';
import { withHost } from './host-process.ts';
import { measureRepairs } from './repairs.ts';
import { measureStart } from './start.ts';
import { measureSync } from './sync.ts';

export async function runBenchmarks(build: string): Promise<void> {
  await measureStart(build);
  await withHost(build, measureDatabase);
  await measureSync(build);
  await measureRepairs(build);
}
