import { BaseSequencer, type TestSpecification } from 'vitest/node';

const longest = [
  'server/testing/history.test.ts',
  'server/realtime/realtime.test.ts',
  'server/sync/snapshots.test.ts',
  'e2e/first-repair.test.ts',
  'e2e/killed-sync.test.ts',
];

/** Runs the slowest tests first. Vitest can only do so where it has run them before, and CI never has. */
export class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const isLong = ({ moduleId }: TestSpecification) => longest.some((path) => moduleId.endsWith(path));
    const sorted = await super.sort(files);
    return [...sorted.filter(isLong), ...sorted.filter((file) => !isLong(file))];
  }
}
