import { readdir, readFile } from 'node:fs/promises';
import { extname, join, relative, sep } from 'node:path';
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

/**
 * The page as it was built, held in memory: a later build does not pull the files from under an open app. They are read
 * while the host starts, as each feature brings some more.
 */
export function builtPage(folder: string): PageSource {
  const reading = readAll(folder);
  // Whoever asks for the page hears of it.
  reading.catch(() => {});
  return {
    html: async () => String((await reading).get('/index.html')),
    files(request, response, next) {
      const { path } = targetOf(request);
      const answer = (files: ReadonlyMap<string, Buffer>) => {
        const bytes = path === '/index.html' ? undefined : files.get(path);
        if (!bytes) return next();
        const contentType = contentTypes[extname(path)] ?? 'application/octet-stream';
        response.writeHead(200, {
          'content-type': contentType,
          'cache-control': 'max-age=31536000, immutable',
        });
        response.end(bytes);
      };
      reading.then(answer, next);
    },
  };
}

/** Each file by its path in the page's address. */
async function readAll(folder: string): Promise<ReadonlyMap<string, Buffer>> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const files = entries
    .filter((entry) => entry.isFile())
    .map(async (entry) => {
      const path = join(entry.parentPath, entry.name);
      return [`/${relative(folder, path).replaceAll(sep, '/')}`, await readFile(path)] as const;
    });
  return new Map(await Promise.all(files));
}
