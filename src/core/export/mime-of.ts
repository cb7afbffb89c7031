import { mimeTypes } from './export-format.ts';

const types: Readonly<Record<string, string>> = {
  ...mimeTypes,
  txt: 'text/plain',
  zip: 'application/zip',
};

/** What kind of file a name says: `mimeOf('Pièces.CSV')` is `text/csv`. */
export function mimeOf(name: string): string {
  return types[name.split('.').at(-1)!.toLowerCase()] ?? 'application/octet-stream';
}
