/**
 * Answers of the backend and the node that come when a test says so.
 */
import type { Page } from 'playwright-core';
import type { Sandbox } from '../../sandbox/sandbox';

interface HeldAnswer {
  /** Settles when somebody waits for it. */
  asked: Promise<void>;
  /** Settles when the page has it. */
  letGo(): Promise<void>;
}

/** `call` is one of the backend's, such as "POST /ping", or a command for the node, such as "account_info". */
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
    // Others may ask the same in the meantime.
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
      // By then a node has answered the question before.
      await page.evaluate(() => window.inside.NetworkService.send({ command: 'ping' }));
    },
  };
}
