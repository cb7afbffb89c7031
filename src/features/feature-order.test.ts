import { existsSync, readdirSync, readFileSync } from 'node:fs';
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
const features = readdirSync(root, { withFileTypes: true })
  .filter((entry) => entry.isDirectory())
  .map(({ name }) => name);

it.each(features)('%s exports what builds on earlier features alone', (feature) => {
  expect(order).toContain(feature);
  const later = order.slice(order.indexOf(feature));
  const seen = new Set<string>();
  const found = ['index.ts', 'data/index.ts']
    .flatMap((door) => [...usedBy(join(root, feature, door), seen)])
    .filter(([, other]) => later.includes(other));
  expect(found.map(([file, other]) => `${file} uses ${other}`)).toEqual([]);
});

it('keeps React and the screens out of all data', () => {
  const data = features.flatMap((feature) => filesIn(join(root, feature, 'data')));
  expect(data).toContain(join(root, 'cases/data/index.ts'));
  const seen = new Set<string>();
  expect(data.flatMap((file) => [...screensLoadedBy(file, seen)])).toEqual([]);
});

it('tells in each door for data what the server runs too', () => {
  const server = join(root, '../../server');
  const running = filesIn(server).filter((file) => !file.startsWith(join(server, 'testing')));
  expect(running.flatMap((file) => [...unmarkedIn(file)])).toEqual([]);
});

/** What a file of the server takes of features, though their doors don't say so. */
function* unmarkedIn(file: string): Generator<string> {
  for (const [, names = '', door = ''] of read(file).matchAll(/\{([^}]*)\} from '#features\/([^']+)'/g)) {
    const [, marked = ''] = read(join(root, door)).split('// Also used by the server.');
    const told = new Set(marked.match(/\w+/g));
    for (const name of names.match(/\b(?!type\b)\w+/g) ?? []) if (!told.has(name)) yield `${door}: ${name}`;
  }
}

/** All that runs, without the tests. */
function filesIn(folder: string): string[] {
  if (!existsSync(folder)) return [];
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' });
  return files.filter((file) => /(?<!\.test)\.ts$/.test(file)).map((file) => join(folder, file));
}

/** Where a file, or one that loads with it, loads React or a component. */
function* screensLoadedBy(file: string, seen: Set<string>): Generator<string> {
  if (seen.has(file)) return;
  seen.add(file);
  for (const [, path = ''] of read(file).matchAll(/^(?:import|export) (?!type )[^;]*?'([^']+)';$/gm)) {
    if (path === 'react' || path.endsWith('.tsx')) yield `${relative(root, file)} loads ${path}`;
    else if (path.startsWith('#')) yield* screensLoadedBy(join(root, '..', path.slice(1)), seen);
    else if (path.startsWith('.')) yield* screensLoadedBy(join(dirname(file), path), seen);
  }
}

/** The other features that a file uses, itself or through files of its own feature: `[file, feature]`. */
function* usedBy(file: string, seen: Set<string>): Generator<[file: string, feature: string]> {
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
