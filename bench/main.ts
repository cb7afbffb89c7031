import { measureDatabase } from './database.ts';
import { withHost } from './host-process.ts';

export async function runBenchmarks(build: string): Promise<void> {
  await withHost(build, measureDatabase);
}
