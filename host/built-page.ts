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

/** The page as it was built, held in memory: a later build does not pull the files from under an open app. */
export async function builtPage(folder: string): Promise<PageSource> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const files = new Map<string, Buffer>(
    await Promise.all(
      entries
        .filter((entry) => entry.isFile())
        .map(async (entry) => {
          const path = join(entry.parentPath, entry.name);
          return [`/${relative(folder, path).replaceAll(sep, '/')}`, await readFile(path)] as const;
        }),
    ),
  );
  const html = files.get('/index.html')?.toString() ?? '';
  files.delete('/index.html');
  return {
    html: async () => html,
    files(request, response, next) {
      const { path } = targetOf(request);
      const bytes = files.get(path);
      if (!bytes) return next();
      const contentType = contentTypes[extname(path)] ?? 'application/octet-stream';
      response.writeHead(200, {
        'content-type': contentType,
        'cache-control': 'max-age=31536000, immutable',
      });
      response.end(bytes);
    },
  };
}
