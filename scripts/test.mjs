// npm test: types, style and every test, the browser ones too where there is a Chromium. Words after it choose test files.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { build, buildGallery } from './build.mjs';
import { findTestBrowser } from './chromium.mjs';

const words = process.argv.slice(2);

// All at once, because the tests first read their sources for some seconds, which only uses one processor.
const checks = [
  check('typescript/bin/tsc', ['--noEmit'], 'Types: see the first messages above'),
  check('@biomejs/biome/bin/biome', ['check'], 'Style: npx biome check --write mends most of it'),
];
const reporters = ['--reporter=default', '--reporter=./scripts/closing-line.mjs'];
const tests = start('vitest/vitest.mjs', ['run', ...reporters, ...words], 'inherit');
// Browser tests run last and need a working build. If the build fails here, they report it.
if (findTestBrowser() && isBrowserTestChosen()) Promise.all([build(), buildGallery()]).catch(() => {});
const [testsFailed] = await once(tests, 'exit');
const failures = (await Promise.all(checks)).filter(Boolean);
for (const failure of failures) console.error(failure);
process.exit(testsFailed === 0 && failures.length === 0 ? 0 : 1);

function isBrowserTestChosen() {
  const files = readdirSync('e2e').map((file) => `e2e/${file}`);
  return words.length === 0 || files.some((file) => words.some((word) => file.includes(word)));
}

/** Runs a check. Returns what to print in the end, or undefined if all is well. */
async function check(program, args, hint) {
  const checking = start(program, args, 'pipe');
  const said = Promise.all([text(checking.stdout), text(checking.stderr)]);
  const [failed] = await once(checking, 'exit');
  return failed === 0 ? undefined : [...(await said), hint].join('\n');
}

function start(program, args, stdio) {
  return spawn(process.execPath, [join('node_modules', program), ...args], { stdio });
}
