import { readdir, readFile } from 'node:fs/promises';
import { extname, join, relative, sep } from 'node:path';
import { once } from '#core/data/once.ts';
import { targetOf } from './door.ts';
import type { PageSource } from './page.ts';

const contentTypes: Readonly<Record<string, string>> = {
  '.css': 'text/css',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
};

/** Long enough for the first page to appear. */
const FIRST_PAGE_MS = 3000;

/**
 * The files of the built page. Each is read when it is first requested, so that the first page is not delayed by the others.
 * These are read soon after, so that a later build cannot take them away from an open app.
 */
export function builtPage(folder: string): PageSource {
  const listing = list(folder);
  // The error is reported when somebody requests the page.
  listing.catch(() => {});
  setTimeout(() => void readAll(listing).catch(() => {}), FIRST_PAGE_MS).unref();
  return {
    html: async () => String(await (await listing).get('/index.html')?.()),
    files(request, response, next) {
      const { path } = targetOf(request);
      const answer = async (files: Files) => {
        const bytes = await (path === '/index.html' ? undefined : files.get(path)?.());
        if (!bytes) return next();
        const contentType = contentTypes[extname(path)] ?? 'application/octet-stream';
        response.writeHead(200, {
          'content-type': contentType,
          'cache-control': 'max-age=31536000, immutable',
        });
        response.end(bytes);
      };
      listing.then(answer).catch(next);
    },
  };
}

/** Functions that read the files, by their paths in the page's address. */
type Files = ReadonlyMap<string, () => Promise<Buffer>>;

async function list(folder: string): Promise<Files> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const files = entries
    .filter((entry) => entry.isFile())
    .map((entry) => {
      const path = join(entry.parentPath, entry.name);
      return [`/${relative(folder, path).replaceAll(sep, '/')}`, once(() => readFile(path))] as const;
    });
  return new Map(files);
}

async function readAll(listing: Promise<Files>): Promise<void> {
  for (const read of (await listing).values()) await read();
}
