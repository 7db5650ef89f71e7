/**
 * Holds back an answer of the backend or the node until the test releases it.
 */
import type { Page } from 'playwright-core';
import type { Sandbox } from '../../sandbox/sandbox';

interface HeldAnswer {
  /** Resolves when the app has asked. */
  asked: Promise<void>;
  /** Releases the answer, and resolves when the page has received it. */
  letGo(): Promise<void>;
}

/** `call` is a call to the backend, such as "POST /ping", or a command for the node, such as "account_info". */
export function holdAnswer(
  page: Page,
  { backend, ledger }: Pick<Sandbox, 'backend' | 'ledger'>,
  call: string,
): HeldAnswer {
  let end = () => {};
  const held = new Promise<void>((resolve) => {
    end = resolve;
  });
  const [method, path] = call.split(' ');
  const asked = new Promise<void>((resolve) => {
    const until = () => {
      resolve();
      return held;
    };
    // Other parts of the app may ask the same meanwhile. They have to wait, too.
    const times = 1000;
    if (path) backend.failNext({ call, until, times });
    else ledger.node.failNext({ command: call, until, times });
  });
  const heard =
    path &&
    page.waitForEvent('requestfinished', {
      predicate: (request) => request.method() === method && request.url().includes(path.split('{')[0] ?? path),
      timeout: 0,
    });
  return {
    asked,
    async letGo() {
      backend.failures.forget();
      ledger.node.failures.forget();
      end();
      await heard;
      // The node answers in order. After the answer to this ping, the page also has the one that was held back.
      await page.evaluate(() => window.inside.NetworkService.send({ command: 'ping' }));
    },
  };
}
