import react from '@vitejs/plugin-react';
import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const toolkit = fileURLToPath(new URL('./src/platform/toolkit/index.ts', import.meta.url));

export default defineConfig({
  plugins: [react()],
  resolve: {
    tsconfigPaths: true,
    // A build for phones would drop this line and take the real package.
    alias: [{ find: /^react-native$/, replacement: toolkit }],
  },
  build: { target: 'es2023' },
  test: {
    projects: [
      { extends: true, test: { name: 'unit', include: ['src/**/*.test.{ts,tsx}', 'sandbox/**/*.test.ts'] } },
      {
        extends: true,
        test: { name: 'browser', include: ['tests/**/*.test.ts'], testTimeout: 60_000, hookTimeout: 120_000 },
      },
    ],
  },
});
