/**
 * An HTTP server that can only be reached from this machine.
 */
import { createServer, type Server as HttpServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';

export interface Server {
  url: string;
  close(): Promise<void>;
}

interface WebServer extends Server {
  http: HttpServer;
}

/** With port 0, the system chooses a free one. */
export async function serve(
  port: number,
  answer: (request: IncomingMessage, response: ServerResponse) => Promise<void>,
): Promise<WebServer> {
  const server = createServer(async (request, response) => {
    try {
      await answer(request, response);
    } catch (error) {
      // A wrong request must not stop the server.
      console.error(`${request.method} ${request.url}`, error);
      // If the answer has already begun, its status can no longer change, so it is just ended.
      if (!response.headersSent) response.writeHead(500);
      response.end();
    }
  });
  await new Promise<void>((resolve, reject) => {
    // Without this listener, a failure of `listen` would end the process as an uncaught error
    // instead of rejecting the promise.
    server.once('error', ({ message, code }: NodeJS.ErrnoException) => {
      const advice = 'Kelvo needs three in a row: choose the first one with PORT.';
      reject(new Error(code === 'EADDRINUSE' ? `The port ${port} is taken. ${advice}` : message));
    });
    server.listen(port, '127.0.0.1', resolve);
  });
  return {
    http: server,
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        // `close` calls back when the last connection has ended, and a browser may keep one open
        // for long, so the remaining ones are cut. Otherwise, this promise could stay pending.
        server.closeAllConnections();
      }),
  };
}
