/*
 * Reads the source text of all non-test files under `root` and fails when two `setting('…')` calls
 * share a key.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';

const root = join(import.meta.dirname, '../..');

it('finds each setting declared once, or one of two defaults would be wrong', () => {
  const sources = readdirSync(root, { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.tsx?$/.test(file) && !file.endsWith('.test.ts'))
    .map((file) => readFileSync(join(root, file), 'utf8'));
  // `[^*\n]*` passes over the examples in doc comments, since their lines have a `*` before the
  // call.
  const keys = sources.flatMap((source) =>
    [...source.matchAll(/^[^*\n]*\bsetting\(\s*'([\w.]+)'/gm)].map(([, key]) => key),
  );
  expect(keys.length).toBeGreaterThan(10);
  expect(keys.filter((key, index) => keys.indexOf(key) !== index)).toEqual([]);
  expect(sources.flatMap((source) => source.match(/\bsettings\['.*?'\]/g) ?? [])).toEqual([]);
});
