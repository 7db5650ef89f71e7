/**
 * Installs what is missing, and runs a TypeScript program of this project in the same process: `node scripts/run.mjs FILE`.
 * With `exec` before it, a signal that reaches npm reaches the program.
 */
const npm = process.ppid;
// Some signals end npm alone.
setInterval(() => process.ppid === npm || process.exit(), 1000).unref();

await import('./install.mjs');
const { runnerImport } = await import('vite');
await runnerImport(process.argv[2], { logLevel: 'warn', resolve: { tsconfigPaths: true } });
