import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';

/** What the browser must have before the built app can draw anything: scripts and styles, compressed, in kB. */
export async function firstLoad(build: string): Promise<number> {
  const html = await readFile(join(build, 'page/index.html'), 'utf8');
  const paths = [...html.matchAll(/(?:src|href)="([^"]+\.(?:js|css))"/g)].map(([, path]) => path!);
  const sizes = paths.map(async (path) => gzipSync(await readFile(join(build, 'page', path))).length);
  return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0) / 1000;
}
