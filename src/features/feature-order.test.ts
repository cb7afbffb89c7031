import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { expect, it } from 'vitest';

/**
 * What a feature exports to the others uses only those before it. Its pages, which it does not export, may use all. A
 * new feature takes its place here.
 */
const order = [
  'sign-in',
  'account',
  'setup',
  'sync',
  'messages',
  'support',
  'settings',
  'backup',
  'team',
  'printing',
  'notifications',
  'customers',
  'cash-register',
  'payments',
  'cases',
  'parts',
  'used-devices',
  'sales',
  'quotes',
  'reports',
  'imports',
  'tour',
];

const root = import.meta.dirname;
const features = readdirSync(root, { withFileTypes: true }).filter((entry) => entry.isDirectory());

it.each(features.map(({ name }) => name))('%s exports what builds on earlier features alone', (feature) => {
  expect(order).toContain(feature);
  const later = order.slice(order.indexOf(feature));
  const found = [...usedBy(join(root, feature, 'index.ts'))].filter(([, other]) => later.includes(other));
  expect(found.map(([file, other]) => `${file} uses ${other}`)).toEqual([]);
});

/** The other features that a file uses, itself or through files of its own feature: `[file, feature]`. */
function* usedBy(file: string, seen = new Set<string>()): Generator<[file: string, feature: string]> {
  if (seen.has(file)) return;
  seen.add(file);
  for (const [, path = ''] of read(file).matchAll(/(?:from|import)[ (]'([^']+)'/g)) {
    const other = path.match(/^#features\/([^/]+)/)?.[1];
    if (other) yield [relative(root, file), other];
    else if (/^\..*\.tsx?$/.test(path)) yield* usedBy(join(dirname(file), path), seen);
  }
}

/** Some features give nothing to others. */
function read(file: string): string {
  try {
    return readFileSync(file, 'utf8');
  } catch {
    return '';
  }
}
