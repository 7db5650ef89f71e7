import { readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import type { Plugin } from 'vite';
import { defineConfig } from 'vitest/config';
import type { TestSequencer, TestSpecification, Vitest } from 'vitest/node';

const toolkit = fileURLToPath(new URL('./src/platform/toolkit/index.ts', import.meta.url));

/** What the first screen needs. It loads part by part; named in the page, all parts come at once. */
const firstModules = ['/src/application.ts', '/src/screens/registry.ts'];

const preloadParts: Plugin = {
  name: 'preload-parts',
  transformIndexHtml(_, { bundle = {}, path }) {
    if (path !== '/index.html') return [];
    const scripts = new Set<string>();
    const add = (name: string) => {
      const part = bundle[name];
      if (part?.type !== 'chunk' || scripts.has(name)) return;
      scripts.add(name);
      part.imports.forEach(add);
    };
    for (const [name, part] of Object.entries(bundle)) {
      if (part.type === 'chunk' && firstModules.some((module) => part.facadeModuleId?.endsWith(module))) add(name);
    }
    const fonts = Object.keys(bundle).filter((name) => /\/figtree-latin-wght-.*\.woff2$/.test(name));
    return [
      ...[...scripts].map((name) => ({
        tag: 'link',
        injectTo: 'head' as const,
        attrs: { rel: 'modulepreload', href: `/${name}` },
      })),
      ...fonts.map((name) => ({
        tag: 'link',
        injectTo: 'head' as const,
        attrs: { rel: 'preload', as: 'font', type: 'font/woff2', crossorigin: true, href: `/${name}` },
      })),
    ];
  },
};

/** Whoever hands on the app hands on other people's work: their licences go with it. */
const licences: Plugin = {
  name: 'licences',
  generateBundle(_, bundle) {
    const files = Object.values(bundle).flatMap((part) =>
      part.type === 'chunk' ? part.moduleIds : part.originalFileNames,
    );
    const packages = files.flatMap((file) => /node_modules\/(@[^/]+\/)?[^/]+/.exec(file)?.[0] ?? []);
    // A part of react-native that the app has comes without a text of its own.
    const folders = ['src/platform/pictures', 'node_modules/react-native', ...new Set(packages)].sort();
    const texts = folders.flatMap((folder) =>
      readdirSync(folder)
        .filter((file) => /^licen[sc]e/i.test(file))
        .map((file) => `${folder}\n\n${readFileSync(`${folder}/${file}`, 'utf8')}`),
    );
    this.emitFile({ type: 'asset', name: 'licences.txt', source: texts.join(`\n${'='.repeat(80)}\n`) });
  },
};

/**
 * The longest files begin first, also on a machine that hasn't run them before. Tests of modules come last: those in the
 * browser go on with the worker of the file before, unless another kind comes in between.
 */
class LongestFirst {
  private readonly usual: Promise<TestSequencer>;

  constructor(vitest: Vitest) {
    this.usual = import('vitest/node').then(({ BaseSequencer }) => new BaseSequencer(vitest));
  }

  async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const rank = ({ project, moduleId }: TestSpecification) => {
      if (project.name !== 'browser') return 2;
      // These are short, and take long.
      return moduleId.includes('/tests/sign-requests') ? 0 : 1;
    };
    return (await (await this.usual).sort(files)).sort((one, other) => rank(one) - rank(other));
  }

  async shard(files: TestSpecification[]): Promise<TestSpecification[]> {
    return (await this.usual).shard(files);
  }
}

/** Some stretch keys: with all cores busy that takes many times as long as alone. */
const patience = { testTimeout: 300_000, hookTimeout: 300_000 };

export default defineConfig({
  plugins: [react(), preloadParts, licences],
  resolve: {
    tsconfigPaths: true,
    // A build for phones would drop this line and take the real package.
    alias: [{ find: /^react-native$/, replacement: toolkit }],
  },
  build: {
    target: 'es2023',
    // Older ones need rewritten colours, which forget whether a dialog is dark.
    cssTarget: ['chrome123', 'firefox120', 'safari17.5'],
    // The page names what the first screen needs. To look for it again at each later part takes longer than it saves.
    modulePreload: false,
    // One style sheet, named in the page: the app's code would wait for one of its own.
    cssCodeSplit: false,
    // The app takes fonts from its own files only, not out of its style sheet.
    assetsInlineLimit: 0,
    rolldownOptions: {
      // It would warn whoever builds on a slow machine.
      checks: { bundlerTimings: false },
      output: {
        // These make errors while they load, for which the browser reads their whole files again: keep them small.
        codeSplitting: {
          groups: [
            { name: 'react', test: /node_modules\/(react|react-dom|scheduler)\// },
            { name: 'style-sheet', test: /react-native-web\/dist\/exports\/StyleSheet\/|navigation\/react-dom/ },
          ],
        },
      },
    },
  },
  test: {
    expect: { poll: { timeout: 30_000, interval: 100 } },
    // Browsers wait as often as they work.
    maxWorkers: '150%',
    sequence: { sequencer: LongestFirst },
    projects: [
      {
        extends: true,
        test: {
          ...patience,
          name: 'unit',
          include: ['src/**/*.test.{ts,tsx}', 'sandbox/**/*.test.ts'],
          // Each file has modules of its own, as in a process of its own, which takes twice as long.
          pool: 'vmThreads',
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'tests/support/build.ts',
          // All files use the same support, which each worker loads once. They keep nothing in it.
          isolate: false,
          ...patience,
        },
      },
    ],
  },
});
