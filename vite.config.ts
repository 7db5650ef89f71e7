import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import type { Plugin } from 'vite';
import { defineConfig } from 'vitest/config';

const toolkit = fileURLToPath(new URL('./src/platform/toolkit/index.ts', import.meta.url));

/** What the first screen needs loads part by part. Named in the page, the parts come all at once. */
const preloadParts: Plugin = {
  name: 'preload-parts',
  transformIndexHtml(_, { bundle = {} }) {
    const isNeeded = (name: string) => ['application', 'react', 'registry'].includes(name);
    const parts = Object.values(bundle).filter((file) => file.type === 'chunk' && isNeeded(file.name));
    return parts.map(({ fileName }) => ({ tag: 'link', attrs: { rel: 'modulepreload', href: `/${fileName}` } }));
  },
};

export default defineConfig({
  plugins: [react(), preloadParts],
  resolve: {
    tsconfigPaths: true,
    // A build for phones would drop this line and take the real package.
    alias: [{ find: /^react-native$/, replacement: toolkit }],
  },
  build: {
    target: 'es2023',
    rolldownOptions: {
      output: {
        // These make errors while they load, for which the browser reads their whole file again: keep it small.
        codeSplitting: { groups: [{ name: 'react', test: /node_modules\/(react|react-dom|scheduler)\// }] },
      },
    },
  },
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
