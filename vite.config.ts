import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  plugins: [react()],
  // The page comes from the same machine: one large file loads faster than many.
  build: { target: 'es2023', chunkSizeWarningLimit: 10_000 },
  // The gallery finds its files by a pattern, which the search for dependencies does not follow by itself.
  optimizeDeps: { entries: ['*.html', 'src/**/*.gallery.tsx'] },
  test: {
    include: ['{src,host,server,e2e}/**/*.test.{ts,tsx}'],
    // A fresh world for each file costs more than the tests themselves.
    isolate: false,
    // For browsers, and for a machine that is busy with something else.
    testTimeout: 300_000,
    hookTimeout: 300_000,
    expect: { poll: { timeout: 60_000 } },
  },
});
