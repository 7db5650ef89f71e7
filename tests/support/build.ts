/**
 * Builds, once for all browser tests, the app and the pages of `tests/pages` and `gallery`.
 */
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { build, type Plugin, preview } from 'vite';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  interface ProvidedContext {
    /** The folder of the app as people get it. */
    app: string;
    /** That of all other pages. */
    pages: string;
    /** Where a server hands those out. */
    pagesUrl: string;
  }
}

const source = resolve('tests/pages');

/** A script without a page of its own runs beside the app, in a copy of the app's page. */
async function listPages() {
  const files = await readdir(source);
  const own = files.filter((file) => file.endsWith('.html'));
  const besideTheApp = new Map<string, string>();
  for (const script of files.filter((file) => /\.tsx?$/.test(file))) {
    const page = script.replace(/\.tsx?$/, '.html');
    if (!own.includes(page)) besideTheApp.set(join(source, page), script);
  }
  return { own: own.map((file) => join(source, file)), besideTheApp };
}

/** One or two files instead of some two hundred: a page starts in three quarters of the time. */
const inTwoParts = {
  strictExecutionOrder: true,
  codeSplitting: {
    groups: [
      { name: 'kit', test: /(src\/(base|platform|ui)|node_modules)\/.*\.([cm]?[jt]sx?|svg\?raw)$/ },
      { name: 'app', test: /src\/.*\.tsx?$/ },
    ],
  },
};

const copyPage = (scripts: Map<string, string>): Plugin => ({
  name: 'copy-page',
  resolveId: (id) => (scripts.has(id) ? id : null),
  async load(id) {
    const script = scripts.get(id);
    if (!script) return null;
    const tag = `<script type="module" src="/tests/pages/${script}"></script>`;
    return (await readFile('index.html', 'utf8')).replace('</body>', `${tag}</body>`);
  },
});

export async function setup(project: TestProject) {
  const folder = await mkdtemp(join(tmpdir(), 'kelvo-tests-'));
  const [app, pages] = [join(folder, 'app'), join(folder, 'pages')];
  const { own, besideTheApp } = await listPages();
  const input = [...own, ...besideTheApp.keys(), resolve('gallery/index.html')];
  const { NODE_ENV } = process.env;
  // In a test, React would otherwise be the one for its developers, several times as slow.
  process.env.NODE_ENV = 'production';
  await Promise.all([
    build({ logLevel: 'warn', build: { outDir: app, emptyOutDir: true } }),
    build({
      logLevel: 'warn',
      plugins: [copyPage(besideTheApp)],
      build: {
        outDir: pages,
        emptyOutDir: true,
        // Big parts are meant here, so nobody is to be warned of them.
        chunkSizeWarningLimit: Number.POSITIVE_INFINITY,
        rolldownOptions: { input, output: inTwoParts, checks: { ineffectiveDynamicImport: false } },
      },
    }),
  ]);
  process.env.NODE_ENV = NODE_ENV;
  const server = await preview({ logLevel: 'warn', build: { outDir: pages }, preview: { host: '127.0.0.1', port: 0 } });
  project.provide('app', app);
  project.provide('pages', pages);
  project.provide('pagesUrl', server.resolvedUrls?.local[0] ?? '');
  return async () => {
    await server.close();
    await rm(folder, { recursive: true });
  };
}
