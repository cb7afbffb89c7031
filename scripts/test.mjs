// npm test: types, style and every test, the browser ones too where there is a Chromium. Words after it choose test files.
import { spawnSync } from 'node:child_process';
import { join } from 'node:path';
import { prepare } from './prepare.mjs';

prepare();

const failures = [
  run('typescript/bin/tsc', ['--noEmit']) || 'Types: see the first messages above',
  run('@biomejs/biome/bin/biome', ['check']) || 'Style: npx biome check --write mends most of it',
].filter((outcome) => outcome !== true);
const reporters = ['--reporter=default', '--reporter=./scripts/closing-line.mjs'];
const passed = run('vitest/vitest.mjs', ['run', ...reporters, ...process.argv.slice(2)]);
for (const failure of failures) console.error(failure);
process.exit(passed && failures.length === 0 ? 0 : 1);

function run(program, args) {
  return (
    spawnSync(process.execPath, [join('node_modules', program), ...args], { stdio: 'inherit' }).status === 0
  );
}
