import { type ChildProcess, fork } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { on } from 'node:events';
import { request as sendRequest } from 'node:http';
import { connect } from 'node:net';
import { pipeline } from 'node:stream/promises';
import type { Plugin } from 'vite';

const place = '/__services';

/**
 * Lets a browser test start its own local service with a POST request to /__services. The page of the test can reach
 * the service below /__services/{port}, on its own origin.
 */
export function testServices(): Plugin {
  const ports = new Set<string>();
  let host: ChildProcess | undefined;

  async function start(): Promise<string> {
    host ??= fork('tools/plugins/testServiceHost.ts', { execArgv: ['--import', 'tsx'] });
    const request = randomUUID();
    host.send(request);
    for await (const [answer] of on(host, 'message')) {
      if (answer.request !== request) continue;
      ports.add(String(answer.port));
      return String(answer.port);
    }
    throw new Error('The local service did not start');
  }

  return {
    name: 'test-services',
    buildEnd: () => host?.disconnect(),
    configureServer({ middlewares, httpServer }) {
      middlewares.use(place, (request, response, next) => {
        if (request.url === '/') {
          start().then((port) => response.end(port), next);
          return;
        }
        const [, port = '', path = ''] = /^\/(\d+)(\/.*)$/.exec(request.url!) ?? [];
        if (!ports.has(port)) return next();
        // The service builds the addresses of its files from the `Host` header, so this header must contain the
        // service's port.
        const { method } = request;
        const headers = { ...request.headers, host: `localhost:${port}` };
        const forwarded = sendRequest({ port, path, method, headers }, (answer) => {
          // The browser sends a cookie only to the path in the cookie, so add the prefix of this service.
          const cookies = answer.headers['set-cookie']?.map((cookie) =>
            cookie.replace('Path=/', `Path=${place}/${port}/`),
          );
          response.writeHead(answer.statusCode!, {
            ...answer.headers,
            'set-cookie': cookies ?? [],
          });
          // If the response of the service breaks off, the response to the page must break off, too. The page may even
          // be closed before the response begins.
          pipeline(answer, response).catch(() => answer.destroy());
        });
        forwarded.on('error', () => response.destroy());
        request.pipe(forwarded);
      });
      httpServer?.on('upgrade', (request, socket, head) => {
        const [, port = '', path = ''] = /^\/__services\/(\d+)(\/.*)$/.exec(request.url!) ?? [];
        if (!ports.has(port)) return;
        const service = connect(Number(port), '127.0.0.1', () => {
          const headers = Object.entries(request.headers).map(
            ([name, value]) => `${name}: ${value}`,
          );
          service.write(`GET ${path} HTTP/1.1\r\n${headers.join('\r\n')}\r\n\r\n`);
          service.write(head);
          socket.pipe(service).pipe(socket);
        });
        service.on('error', () => socket.destroy());
        socket.on('error', () => service.destroy());
      });
    },
  };
}
