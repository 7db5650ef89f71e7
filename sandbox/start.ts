/**
 * Serves the built app to whoever wants to try it.
 */
import { startSandbox } from './sandbox';

try {
  const { app } = await startSandbox(Number(process.env.PORT ?? 8080));
  console.log(`Kelvo is ready: ${app.url}`);
} catch (failure) {
  console.error((failure as Error).message);
  process.exit(1);
}
