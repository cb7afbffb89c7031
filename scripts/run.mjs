// Every npm script begins here: `node scripts/run.mjs start` runs `start.mjs`, once the packages are installed. If this
// machine's Node.js is too old for them, a newer one takes over, which is fetched for this folder alone. So this file uses
// nothing that Node.js 18 lacks.
import { spawn, spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { delimiter, dirname, resolve } from 'node:path';
import { isatty } from 'node:tty';
import { fileURLToPath } from 'node:url';

const oldestNode = '22.12';
const isWindows = process.platform === 'win32';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
if (process.versions.node.localeCompare(oldestNode, 'en', { numeric: true }) < 0) {
  handOverTo(newerNode() ?? fetchNode());
} else {
  if (!isInstalled()) install('.', 'the packages of Tolvanix');
  const [script] = process.argv.splice(2, 1);
  await import(`./${script}.mjs`);
}

function isInstalled() {
  const installed = packagesIn('node_modules/.package-lock.json');
  return Object.entries(packagesIn('package-lock.json')).every(
    ([path, { version, optional }]) => path === '' || optional || installed[path]?.version === version,
  );
}

/** The Node.js that was fetched, if all of it is there: npm writes its list last. */
function newerNode() {
  const known = packagesIn('scripts/newer-node/package-lock.json');
  const installed = Object.entries(packagesIn('scripts/newer-node/node_modules/.package-lock.json'));
  const [path] = installed.find(([path, { version }]) => known[path]?.version === version) ?? [];
  return path && resolve('scripts/newer-node', path, isWindows ? 'bin/node.exe' : 'bin/node');
}

function fetchNode() {
  install('scripts/newer-node', 'a newer Node.js for this folder');
  return newerNode() ?? endWithoutNode();
}

function endWithoutNode() {
  console.error(
    `Tolvanix needs Node.js ${oldestNode} or newer, and could not fetch it: connect to the internet and try again, or install it from https://nodejs.org.`,
  );
  process.exit(1);
}

/** Runs the same again. The newer Node.js comes first in PATH, for whatever the scripts start by its name. */
function handOverTo(node) {
  process.env.PATH = [dirname(node), process.env.PATH].join(delimiter);
  const successor = spawn(node, process.argv.slice(1), { stdio: 'inherit' });
  successor.on('error', endWithoutNode);
  // A terminal tells every program in it of Ctrl+C and of its own end. Told twice, the app would not finish closing.
  const isTold = isWindows || isatty(0);
  for (const signal of ['SIGINT', 'SIGHUP']) process.on(signal, () => isTold || successor.kill(signal));
  process.on('SIGTERM', () => successor.kill());
  successor.on('exit', (code, signal) => {
    if (!signal) process.exit(code);
    process.removeAllListeners(signal);
    process.kill(process.pid, signal);
  });
}

function install(folder, what) {
  console.log(`Installing ${what}…`);
  const npm = process.env.npm_execpath;
  const options = '--include=dev --include=optional --no-audit --no-fund';
  // Without a connection, npm would otherwise try for more than a minute.
  const patience = '--fetch-retry-mintimeout=1000 --fetch-retry-maxtimeout=10000';
  const args = `ci --prefix ${folder} ${options} ${patience}`.split(' ');
  const stdio = ['inherit', 'ignore', 'inherit'];
  const { status } = npm
    ? spawnSync(process.execPath, [npm, ...args], { stdio })
    : spawnSync('npm', args, { stdio, shell: isWindows });
  if (status === 0) return;
  console.error(`Could not install ${what}. Is this machine connected to the internet?`);
  process.exit(status ?? 1);
}

function packagesIn(file) {
  try {
    return JSON.parse(readFileSync(file, 'utf8')).packages;
  } catch {
    return {};
  }
}
