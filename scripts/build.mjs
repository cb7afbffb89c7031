import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

const sources = [
  'src',
  'host',
  'server',
  'printer',
  'public',
  'index.html',
  'package-lock.json',
  'vite.config.ts',
];

/**
 * Builds the page, the host, the shop server and the try-out printer into a folder of `dist/` that is named after what they were built from,
 * unless it is there already. Returns that folder, which stays for as long as this process runs.
 */
export async function build() {
  const name = `app-${hashOf(sources, settings())}`;
  const folder = join('dist', name);
  if (existsSync(folder)) return claim(folder);

  console.log('Building Tolvanix…');
  const vite = await import('vite');
  const draft = `${folder}.${process.pid}`;
  // Started by a test, it would else build the slower form that is meant for developers.
  process.env.NODE_ENV = 'production';
  await vite.build({ logLevel: 'warn', build: { outDir: join(draft, 'page') } });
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
  try {
    renameSync(draft, folder);
  } catch {
    // On Windows a virus scanner may still be at it: then it runs from where it is.
    if (!existsSync(folder)) return claim(draft);
    // Somebody else has built the same meanwhile.
    rmSync(draft, { recursive: true });
  }
  for (const other of readdirSync('dist')) {
    if (other.startsWith('app-') && other !== name && !isInUse(join('dist', other)))
      rmSync(join('dist', other), { recursive: true, force: true });
  }
  return claim(folder);
}

/** Whoever builds something else meanwhile must not clear away what is about to be run. */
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

/** What the app is told while it is built: see `src/core/config/app-config.ts`. */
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
