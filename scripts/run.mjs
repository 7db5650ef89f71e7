/**
 * Runs a TypeScript program of this project in Node: `node scripts/run.mjs FILE`.
 */
import { runnerImport } from 'vite';

await runnerImport(process.argv[2], { logLevel: 'warn', resolve: { tsconfigPaths: true } });
