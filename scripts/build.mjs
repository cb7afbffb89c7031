import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

const sources = [
  'src',
  'host',
  'server',
  'printer',
  'public',
  'index.html',
  'gallery.html',
  'package-lock.json',
  'vite.config.ts',
  'scripts/build.mjs',
];

/** Puts the code that many pages share into one file. Otherwise each start would load about two hundred files. */
const codeSplitting = {
  groups: [
    { name: 'start', tags: ['$initial'], priority: 1 },
    { name: 'shared', minShareCount: 4 },
  ],
};

/**
 * Builds the page, the host, the shop server and the simulated printer. The folder in `dist/` is named after the
 * sources, and an existing one is used again. Returns the folder, which is kept until this process ends.
 */
export function build() {
  return buildOnce('app', async (vite, draft) => {
    await vite.build({
      logLevel: 'warn',
      build: { outDir: join(draft, 'page'), rolldownOptions: { output: { codeSplitting } } },
    });
    await vite.build({
      logLevel: 'warn',
      publicDir: false,
      build: {
        ssr: true,
        outDir: draft,
        emptyOutDir: false,
        rollupOptions: {
          input: { main: 'host/main.ts', 'shop-server': 'server/main.ts', printer: 'printer/main.ts' },
        },
      },
    });
  });
}

/** Builds the gallery of components in the same way. */
export function buildGallery() {
  return buildOnce('gallery', (vite, draft) =>
    vite.build({
      logLevel: 'error',
      build: { outDir: draft, minify: false, rolldownOptions: { input: 'gallery.html' } },
    }),
  );
}

async function buildOnce(kind, make) {
  const name = `${kind}-${hashOf(sources, settings())}`;
  const folder = join('dist', name);
  if (existsSync(folder)) return claim(folder);
  const turn = await takeTurn(`${folder}.turn`);
  try {
    return existsSync(folder) ? claim(folder) : await buildInto(folder, make);
  } finally {
    turn.end();
  }
}

async function buildInto(folder, make) {
  console.log('Building Tolvanix…');
  const vite = await import('vite');
  const draft = `${folder}.${process.pid}`;
  // Tests set another mode, in which the build would be slower.
  process.env.NODE_ENV = 'production';
  await make(vite, draft);
  try {
    renameSync(draft, folder);
  } catch {
    // On Windows, a virus scanner can still have the folder open. The build then stays where it is.
    if (!existsSync(folder)) return claim(draft);
    // Another process has finished the same build first.
    rmSync(draft, { recursive: true });
  }
  const [kind] = basename(folder).split('-');
  for (const other of readdirSync('dist')) {
    const isBuild = other.startsWith(`${kind}-`) && !other.endsWith('.turn');
    if (isBuild && other !== basename(folder) && !isInUse(join('dist', other)))
      rmSync(join('dist', other), { recursive: true, force: true });
  }
  return claim(folder);
}

/** If several tests need the same build, one makes it while the others wait. */
async function takeTurn(file) {
  mkdirSync(dirname(file), { recursive: true });
  for (;;) {
    try {
      writeFileSync(file, `${process.pid}`, { flag: 'wx' });
      return { end: () => rmSync(file, { force: true }) };
    } catch (error) {
      if (error.code !== 'EEXIST') throw error;
    }
    if (isTaken(file)) await wait(100);
    else rmSync(file, { force: true });
  }
}

function isTaken(file) {
  try {
    return isAlive(Number(readFileSync(file, 'utf8')));
  } catch {
    return false;
  }
}

/** Marks a build as in use, so that other builds do not delete it. */
function claim(folder) {
  writeFileSync(join(folder, `${process.pid}.pid`), '');
  return folder;
}

function isInUse(folder) {
  const [, builder] = folder.split('.');
  const users = readdirSync(folder).filter((name) => name.endsWith('.pid'));
  return [builder, ...users].some((pid) => pid && isAlive(Number.parseInt(pid, 10)));
}

function isAlive(pid) {
  try {
    return process.kill(pid, 0);
  } catch (error) {
    return error.code === 'EPERM';
  }
}

/** The settings that are built into the app: see `src/core/config/app-config.ts`. */
function settings() {
  const entries = Object.entries(process.env).filter(([name]) => name.startsWith('VITE_'));
  return JSON.stringify(entries.sort());
}

function hashOf(paths, settings) {
  const hash = createHash('sha256').update(settings);
  for (const path of paths) addTo(hash, path);
  return hash.digest('hex').slice(0, 12);
}

function addTo(hash, path) {
  hash.update(path);
  try {
    hash.update(readFileSync(path));
  } catch (error) {
    if (error.code !== 'EISDIR') throw error;
    for (const name of readdirSync(path).sort()) addTo(hash, join(path, name));
  }
}
