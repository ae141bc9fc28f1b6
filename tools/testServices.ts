/*
 * Adds routes to the development server that start local services and forward requests to them. A
 * POST to the bare route spawns a process with its own data folder and answers with its port.
 * Later requests and socket upgrades carry this port in their path, and pass through only if
 * `start` has recorded it. The processes and folders remain until `buildEnd` removes them.
 */
import { spawn, type ChildProcess } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { request as sendRequest } from 'node:http';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Plugin } from 'vite';

const place = '/__services';

/**
 * Lets a browser test start a local service of its own, by POST to /__services. The test's page then reaches it below
 * /__services/{port}, as if it came from the same server.
 */
export function testServices(): Plugin {
  const services = new Map<string, ChildProcess>();
  const folders: string[] = [];

  async function start(): Promise<string> {
    const data = mkdtempSync(join(tmpdir(), 'vorlane-service-'));
    folders.push(data);
    const flags = ['--port', '0', '--scriptable', '--data', data];
    const service = spawn(process.execPath, ['--import', 'tsx', 'service/main.ts', ...flags], {
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    // Output can arrive in pieces, so the search covers all text so far: `local` and then
    // `host:4100` still gives 4100.
    let said = '';
    for await (const words of service.stdout) {
      said += words;
      const port = /localhost:(\d+)/.exec(said)?.[1];
      if (!port) continue;
      services.set(port, service);
      return port;
    }
    // Reached when the output ends without an address, as when the process exits early.
    throw new Error(`The local service did not start: ${said}`);
  }

  function stopAll(): void {
    for (const service of services.values()) service.kill();
    for (const data of folders) rmSync(data, { recursive: true, force: true });
  }

  return {
    name: 'test-services',
    buildEnd: stopAll,
    configureServer({ middlewares, httpServer }) {
      middlewares.use(place, (request, response, next) => {
        if (request.url === '/') {
          start().then((port) => response.end(port), next);
          return;
        }
        // The middleware receives the address without `/__services`, so `/4100/files/a` gives port
        // 4100 and path `/files/a`. Without a match, the empty port is unknown and the request
        // goes on to `next`.
        const [, port = '', path = ''] = /^\/(\d+)(\/.*)$/.exec(request.url!) ?? [];
        if (!services.has(port)) return next();
        // The service names addresses of its files after the host that it was asked at.
        const { method } = request;
        const headers = { ...request.headers, host: `localhost:${port}` };
        const forwarded = sendRequest({ port, path, method, headers }, (answer) => {
          response.writeHead(answer.statusCode!, answer.headers);
          answer.pipe(response);
        });
        forwarded.on('error', () => response.destroy());
        request.pipe(forwarded);
      });
      httpServer?.on('upgrade', (request, socket, head) => {
        // Unlike the middleware, this event delivers the whole address, prefix included.
        const [, port = '', path = ''] = /^\/__services\/(\d+)(\/.*)$/.exec(request.url!) ?? [];
        // Leaves the socket untouched, because other upgrades, such as Vite's own hot reload,
        // arrive here too.
        if (!services.has(port)) return;
        const service = connect(Number(port), '127.0.0.1', () => {
          const headers = Object.entries(request.headers).map(
            ([name, value]) => `${name}: ${value}`,
          );
          // Repeats the handshake by hand on a plain connection; the service's answer returns
          // through the pipes below.
          service.write(`GET ${path} HTTP/1.1\r\n${headers.join('\r\n')}\r\n\r\n`);
          // `head` holds bytes that arrived right after the handshake, so it must go out before
          // the piped data.
          service.write(head);
          socket.pipe(service).pipe(socket);
        });
        service.on('error', () => socket.destroy());
        socket.on('error', () => service.destroy());
      });
    },
  };
}
