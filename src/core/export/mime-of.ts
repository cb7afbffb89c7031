import { mimeTypes } from './export-format.ts';

const types: Readonly<Record<string, string>> = {
  ...mimeTypes,
  txt: 'text/plain',
  zip: 'application/zip',
};

/** The type of a file by its name: `mimeOf('Pièces.CSV')` is `text/csv`. */
export function mimeOf(name: string): string {
  return types[name.split('.').at(-1)!.toLowerCase()] ?? 'application/octet-stream';
}
