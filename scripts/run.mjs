/**
 * Installs what is missing, and then runs a TypeScript program of this project in the same process: `node
 * scripts/run.mjs FILE`. Write `exec` before it in a script of npm, so that a signal to npm also reaches the program.
 */
const npm = process.ppid;
// Some signals end only npm. The program then has another parent process, and ends itself.
setInterval(() => process.ppid === npm || process.exit(), 1000).unref();

await import('./install.mjs');
const { runnerImport } = await import('vite');
await runnerImport(process.argv[2], { logLevel: 'warn', resolve: { tsconfigPaths: true } });
