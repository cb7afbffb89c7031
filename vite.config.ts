import * as mdi from '@mdi/js';
import react from '@vitejs/plugin-react';
import type { Plugin } from 'vite';
import { defineConfig } from 'vitest/config';
import { LongestFirst } from './scripts/longest-first.ts';

export default defineConfig({
  plugins: [iconsInPlace(), react()],
  css: { postcss: { plugins: [growsWithText()] } },
  // The page comes from the same machine: one large file loads faster than many.
  build: {
    target: 'es2023',
    chunkSizeWarningLimit: 10_000,
    modulePreload: {
      // Asking for each of a page's fifty files by a link of its own takes longer than the files themselves.
      resolveDependencies: (_, files, { hostType }) =>
        hostType === 'html' ? files : files.filter((file) => file.endsWith('.css')),
    },
  },
  // The gallery finds its files by a pattern, which the search for dependencies does not follow by itself.
  optimizeDeps: { entries: ['*.html', 'src/**/*.gallery.tsx'] },
  test: {
    projects: [
      {
        extends: true,
        test: {
          name: 'code',
          include: ['{src,host,server,printer}/**/*.test.{ts,tsx}'],
          exclude: ['server/testing/walk/**'],
        },
      },
      // Draws the screens without a browser. What it puts in a browser's place must not reach other tests. The app is still at work
      // when it ends: a thread that is ended in the middle of a call to the database takes all others with it, a process doesn't.
      {
        extends: true,
        test: {
          name: 'walk',
          include: ['server/testing/walk/**/*.test.ts'],
          setupFiles: 'server/testing/walk/without-browser.ts',
          isolate: true,
          pool: 'forks',
        },
      },
      // Afterwards, and in processes of their own: beside what computes without a pause, browsers take twice as long.
      {
        extends: true,
        test: { name: 'browser', include: ['e2e/**/*.test.ts'], pool: 'forks', sequence: { groupOrder: 1 } },
      },
    ],
    sequence: { sequencer: LongestFirst },
    // A fresh world for each file costs more than the tests themselves.
    isolate: false,
    // Hundreds of modules reach a thread sooner than a process.
    pool: 'threads',
    // For browsers, and for a machine that is busy with something else.
    testTimeout: 300_000,
    hookTimeout: 300_000,
    expect: { poll: { timeout: 60_000 } },
  },
});

/**
 * Turns the pixels in CSS into parts of the user's text size. Larger text then enlarges everything, and pages are laid out
 * as in a smaller window. Lines stay thin.
 */
function growsWithText() {
  const scaled = (css: string) =>
    css.replace(/(?<![\w.])(\d*\.?\d+)px\b/g, (length, pixels) =>
      pixels > 1 ? `${pixels / 16}rem` : length,
    );
  return {
    postcssPlugin: 'grows-with-text',
    AtRule(rule: { params: string }) {
      rule.params = scaled(rule.params);
    },
    Declaration(declaration: { prop: string; value: string }) {
      // The first value of a registered variable must not depend on anything.
      if (declaration.prop !== 'initial-value') declaration.value = scaled(declaration.value);
    },
  };
}

/**
 * Puts each icon into the file that shows it. All come from one module, which would else be loaded before the first screen
 * with the icons of every feature.
 */
function iconsInPlace(): Plugin {
  const icons = new Map(Object.entries(mdi));
  const imported = /import \{([^}]+)\} from '@mdi\/js';/;
  return {
    name: 'icons-in-place',
    apply: 'build',
    enforce: 'pre',
    transform(code) {
      const names = imported.exec(code)?.[1]?.match(/\w+/g);
      if (!names) return undefined;
      const constants = names.map((name) => `const ${name} = ${JSON.stringify(icons.get(name))};`);
      return { code: code.replace(imported, () => constants.join(' ')), map: null };
    },
  };
}
