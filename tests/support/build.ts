/**
 * Builds the app and the pages of `tests/pages` and `gallery`, once for all browser tests.
 */
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { build, type Plugin, preview } from 'vite';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  interface ProvidedContext {
    /** The folder with the app as people get it. */
    app: string;
    /** The folder with all other pages. */
    pages: string;
    /** The address at which a server offers these pages. */
    pagesUrl: string;
  }
}

const source = resolve('tests/pages');

/**
 * Finds the pages to build. A script without its own HTML file gets a copy of the app's page, and runs there beside the
 * app.
 */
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

/** Puts the code into two files instead of about two hundred. A page then starts in three quarters of the time. */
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
  // Vite would otherwise choose React's development version, because this is a test. It is several times as slow.
  process.env.NODE_ENV = 'production';
  await Promise.all([
    build({ logLevel: 'warn', build: { outDir: app, emptyOutDir: true } }),
    build({
      logLevel: 'warn',
      plugins: [copyPage(besideTheApp)],
      build: {
        outDir: pages,
        emptyOutDir: true,
        // These files are big on purpose, so Vite needn't warn about them.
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
