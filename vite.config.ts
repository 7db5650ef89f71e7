import { readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import type { Plugin } from 'vite';
import { defineConfig } from 'vitest/config';
import type { TestSequencer, TestSpecification, Vitest } from 'vitest/node';

const toolkit = fileURLToPath(new URL('./src/platform/toolkit/index.ts', import.meta.url));

/** Writes the style sheet into each page. As a file of its own, it could arrive late or not at all. */
const styleSheetInPage: Plugin = {
  name: 'style-sheet-in-page',
  transformIndexHtml: (page, { bundle = {} }) =>
    page.replace(/<link rel="stylesheet"[^>]*href="\/([^"]+)">/, (link, name: string) => {
      const file = bundle[name];
      return file?.type === 'asset' ? `<style>${file.source}</style>` : link;
    }),
};

/** Names the files of the first screen in the page, so that the browser loads them at the same time. */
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
      if (part.type === 'chunk' && part.name === 'start') add(name);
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

/** Adds the licences of all packages to the build. They require this of everyone who passes the app on. */
const licences: Plugin = {
  name: 'licences',
  generateBundle(_, bundle) {
    const files = Object.values(bundle).flatMap((part) =>
      part.type === 'chunk' ? part.moduleIds : part.originalFileNames,
    );
    const packages = files.flatMap((file) => /node_modules\/(@[^/]+\/)?[^/]+/.exec(file)?.[0] ?? []);
    // The app contains code from packages of react-native that have no licence file. They have the licence of
    // react-native itself.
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
 * Starts the longest test files first, even on a machine that has never run them. Most unit tests come last: browser
 * tests keep their worker from file to file, but only if no unit test runs in between.
 */
class LongestFirst {
  private readonly usual: Promise<TestSequencer>;

  constructor(vitest: Vitest) {
    this.usual = import('vitest/node').then(({ BaseSequencer }) => new BaseSequencer(vitest));
  }

  async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const rank = ({ project, moduleId }: TestSpecification) => {
      // Some of these files are short, but their tests take long. Those of the sandbox mostly wait, for ledgers and for
      // other programs. At the end, the whole machine would wait with them.
      if (/\/(tests\/sign-requests|sandbox\/(signing|start)\.)/.test(moduleId)) return 0;
      return project.name === 'browser' ? 1 : 2;
    };
    return (await (await this.usual).sort(files)).sort((one, other) => rank(one) - rank(other));
  }

  async shard(files: TestSpecification[]): Promise<TestSpecification[]> {
    return (await this.usual).shard(files);
  }
}

const inAllProjects = {
  // Some tests turn passwords into keys, which takes many times as long when all cores are busy.
  testTimeout: 300_000,
  hookTimeout: 300_000,
  // Means the number below. Otherwise, each project would have its own, and `--maxWorkers` would change nothing.
  maxWorkers: 0,
};

/**
 * On a build server, a browser test that has waited in vain or could not load something gets a second chance, because
 * other programs may have kept the browser busy. The report names it. Wrong values fail at once.
 */
const secondChance = {
  count: 1,
  condition: /Timeout \d+ms exceeded|has waited in vain|Failed to load resource|has been closed/,
};

export default defineConfig({
  plugins: [react(), styleSheetInPage, preloadParts, licences],
  resolve: {
    tsconfigPaths: true,
    // A build for phones would drop this line and use the real package.
    alias: [{ find: /^react-native$/, replacement: toolkit }],
  },
  build: {
    target: 'es2023',
    // The first versions that know `light-dark()`. For older ones, the colours would be rewritten in a way that ignores
    // dark dialogs.
    cssTarget: ['chrome123', 'firefox120', 'safari17.5'],
    // The page already names the files of the first screen. For later screens, preloading would take longer than it
    // saves.
    modulePreload: false,
    // A single style sheet, which the page contains. With several, the app's code would have to wait for each of them.
    cssCodeSplit: false,
    // The page may only load fonts from the app's own files, so they can't be part of the style sheet.
    assetsInlineLimit: 0,
    rolldownOptions: {
      // It would warn everyone who builds on a slow machine.
      checks: { bundlerTimings: false },
      output: {
        // A few files load faster than many small ones. Each group also has everything that its modules import, unless a
        // group before it has that.
        codeSplitting: {
          groups: [
            // These packages create errors while they load. For each error, the browser reads the whole file again, so
            // the files must be small.
            { name: 'react', test: /node_modules\/(react|react-dom|scheduler)\// },
            { name: 'style-sheet', test: /react-native-web\/dist\/exports\/StyleSheet\/|navigation\/react-dom/ },
            { name: 'page', test: /src\/main\.tsx$/ },
            { name: 'start', test: /src\/(application|screens\/registry)\.ts$/ },
            { name: 'home', test: /src\/(services\/registry|screens\/home-screens)\.ts$/ },
            // What people open next. Otherwise the code that several of these parts share would come in twenty files.
            { name: 'transactions', test: /src\/(ledger\/model\/factory|services\/links\/open-reading)\.ts$/ },
            { name: 'signing', test: /src\/(ledger|services)\// },
          ],
        },
      },
    },
  },
  test: {
    expect: { poll: { timeout: 30_000, interval: 100 } },
    // One for each core. The browser tests already keep all cores busy.
    maxWorkers: '100%',
    sequence: { sequencer: LongestFirst },
    projects: [
      {
        extends: true,
        test: {
          ...inAllProjects,
          name: 'unit',
          include: ['src/**/*.test.{ts,tsx}', 'sandbox/**/*.test.ts'],
          // Gives each test file its own modules, if there are at least two workers. Separate processes would do the same,
          // but take twice as long.
          pool: 'vmThreads',
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'tests/support/build.ts',
          // Each worker loads the support files only once. This is safe because tests store nothing in them.
          isolate: false,
          ...inAllProjects,
          retry: process.env.CI ? secondChance : 0,
        },
      },
    ],
  },
});
