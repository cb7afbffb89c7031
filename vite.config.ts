import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  plugins: [react()],
  // The page comes from the same machine: one large file loads faster than many.
  build: { target: 'es2023', chunkSizeWarningLimit: 10_000 },
  test: {
    include: ['{src,host,server,e2e}/**/*.test.{ts,tsx}'],
  },
});
