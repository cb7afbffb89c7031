/*
 * Searches the source files as text for forms and dialogs, and checks how each names its subject
 * with `of`. It runs none of them, so it depends on how the code is written.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { expect, it } from 'vitest';

const root = join(import.meta.dirname, '../../..');
/**
 * Tests and gallery files are left out, as their sample forms would distort the result.
 */
const forms = readdirSync(root, { recursive: true, encoding: 'utf8' })
  .filter((file) => /(?<!\.test|\.gallery)\.tsx?$/.test(file))
  .map((file) => ({ file, source: readFileSync(join(root, file), 'utf8') }))
  .filter(({ source }) => /\b(useForm|askReason|correctMoney)\b/.test(source));

it('finds everything that is done in dialogs under a name of its own, or what was typed into one would show in another', () => {
  // Takes the first word of the name: `repair ${id}` counts as "repair". Lines with an asterisk
  // before `of` are skipped, which leaves out examples in doc comments.
  const names = forms.flatMap(({ source }) =>
    [...source.matchAll(/^[^*\n]*\bof: [`']([^ `']+)/gm)].map(([, name]) => name),
  );
  // Guards against a pattern that no longer matches: an empty list has no duplicates and would
  // pass.
  expect(names.length).toBeGreaterThan(30);
  expect(names.filter((name, index) => names.indexOf(name) !== index)).toEqual([]);
});

it('finds no dialog whose form does not say what it is about, unless its answer has to be given anew', () => {
  const dialogs = forms.filter(({ source }) => source.includes('<FormDialog'));
  expect(dialogs.length).toBeGreaterThan(30);
  // The shorthand `of,` counts as well as a quoted name.
  const silent = dialogs.filter(({ source }) => !/\bof(: [`']|,)/.test(source));
  expect(silent.map(({ file }) => basename(file)).sort()).toEqual([
    'delete-role-dialog.tsx',
    'deletion-dialog.tsx',
    'email-proof-dialog.tsx',
    'prove-identity.tsx',
    'sign-in-again-dialog.tsx',
    'threshold-filter.tsx',
  ]);
});
