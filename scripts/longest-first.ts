import { BaseSequencer, type TestSpecification } from 'vitest/node';

const longest = [
  'server/testing/history.test.ts',
  'server/realtime/realtime.test.ts',
  'server/sync/snapshots.test.ts',
  'e2e/first-repair.test.ts',
  'e2e/killed-sync.test.ts',
];

/** Begins with the tests that take longest. Vitest knows them by itself only where they ran before, which CI never has. */
export class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const isLong = ({ moduleId }: TestSpecification) => longest.some((path) => moduleId.endsWith(path));
    const sorted = await super.sort(files);
    return [...sorted.filter(isLong), ...sorted.filter((file) => !isLong(file))];
  }
}
