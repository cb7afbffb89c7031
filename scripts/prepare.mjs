/*
 * Makes the project ready to run: it checks the version of Node.js, changes to the project's
 * folder and compares npm's record of installed packages with the lock file, running `npm ci` if
 * they differ. The folder comes first because the later paths are relative to it.
 */
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';

/** Changes to the project's folder, and installs missing or outdated packages. */
export function prepare() {
  if (process.versions.node.localeCompare('22.12', 'en', { numeric: true }) < 0) {
    console.error(`Tolvanix needs Node.js 22.12 or newer. This is ${process.version}.`);
    process.exit(1);
  }
  process.chdir(join(import.meta.dirname, '..'));
  if (isUpToDate()) return;
  console.log('Installing what Tolvanix needs…');
  const npm = process.env.npm_execpath;
  const args = ['ci', '--include=dev', '--no-audit', '--no-fund'];
  const { status } = npm
    ? spawnSync(process.execPath, [npm, ...args], { stdio: 'inherit' })
    : spawnSync('npm', args, { stdio: 'inherit', shell: process.platform === 'win32' });
  // The status is null if npm could not start or was killed by a signal.
  if (status !== 0) process.exit(status ?? 1);
}

function isUpToDate() {
  const installed = packagesIn('node_modules/.package-lock.json');
  // Without a record of installed packages, the first required one already fails the comparison.
  // The path '' is the project itself.
  return Object.entries(packagesIn('package-lock.json') ?? {}).every(
    ([path, { version, optional }]) => path === '' || optional || installed?.[path]?.version === version,
  );
}

function packagesIn(file) {
  try {
    return JSON.parse(readFileSync(file, 'utf8')).packages;
  } catch {
    return undefined;
  }
}
