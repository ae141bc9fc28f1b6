import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { text } from 'node:stream/consumers';
import { families } from './families.ts';
import { Api } from './ground/api.ts';
import type { Asked } from './ground/calls.ts';
import { serveFiles } from './ground/clientFiles.ts';
import { ObjectStore } from './ground/objectStore.ts';
import { OneTimeCodes } from './ground/oneTimeCodes.ts';
import { Refusal } from './ground/refusal.ts';
import { Script } from './ground/script.ts';
import { State } from './ground/state.ts';
import { Streams } from './ground/streams.ts';
import { addSamplePeople } from './sample/people.ts';

const apiBase = '/api/v1';

export interface ServiceSettings {
  /** The folder that holds everything the service remembers. */
  data: string;
  /** 0 takes a free one. */
  port: number;
  /** Serves the client from its sources, with hot reload. */
  dev?: boolean;
  /** Takes faults on request and tells what it was asked. */
  scriptable?: boolean;
}

/** Starts the whole service: the API, its websockets and the client's files on one port. */
export async function startService({ data, port, dev, scriptable }: ServiceSettings) {
  const state = new State(data);
  const ground = { state, objects: new ObjectStore(state), codes: new OneTimeCodes() };
  addSamplePeople(state);
  const script = scriptable ? new Script() : undefined;
  const members = families.map((family) => family(ground));
  const calls = members.flatMap((member) => member.calls);
  const api = new Api(state, calls);
  const streams = new Streams(
    ground.state,
    members.flatMap((member) => member.streams ?? []),
  );
  const server = createServer((request, response) => void answer(request, response));
  server.on('upgrade', (request, connection, head) => void openStream(request, connection, head));
  // The build tool takes a while to load, so only hot reload pays for it.
  const client = dev
    ? await (await import('./ground/clientSources.ts')).serveSources(server)
    : serveFiles('dist');

  async function answer(request: IncomingMessage, response: ServerResponse) {
    const traceId = randomBytes(16).toString('hex');
    response.setHeader('X-Trace-Id', traceId);
    try {
      const { asked, inApi } = await read(request);
      const control = script?.control(asked, ground.codes.sent);
      if (control) {
        send(response, control);
        return;
      }
      script?.note(asked);
      const fault = (await script?.next(asked)) ?? {};
      if (fault.drop === 'request') request.destroy();
      else if (fault.status) send(response, fault.body ?? {}, fault.status);
      else if (inApi) {
        const { body, status } = await api.answer(asked);
        if (fault.drop === 'answer') request.destroy();
        else send(response, body, status);
      } else if (asked.path.startsWith('/objects/')) await ground.objects.answer(request, response);
      else await client.answer(request, response);
    } catch (failure) {
      const refusal = refusalOf(failure);
      send(response, refusal.body(traceId), refusal.status);
    }
  }

  async function openStream(request: IncomingMessage, connection: Duplex, head: Buffer) {
    try {
      const { asked, inApi } = await read(request);
      // Hot reload has a websocket of its own on the same port.
      if (!inApi && dev) return;
      script?.note(asked);
      const fault = (await script?.next(asked)) ?? {};
      if (fault.drop) connection.destroy();
      else if (fault.status) throw new Refusal(fault.status, 'SCRIPTED', 'Refused on request');
      else streams.open(request, connection, head, asked, fault.close);
    } catch (failure) {
      connection.end(`HTTP/1.1 ${refusalOf(failure).status} Refused\r\n\r\n`);
    }
  }

  server.listen(port, '127.0.0.1');
  await once(server, 'listening');
  return {
    port: (server.address() as AddressInfo).port,
    async close() {
      streams.close();
      server.close();
      server.closeAllConnections();
      await client.close();
    },
  };
}

/** Reads a request; addresses below the API's base path lose it. */
async function read(request: IncomingMessage) {
  const { pathname, searchParams } = new URL(request.url!, 'http://localhost');
  const inApi = pathname.startsWith(`${apiBase}/`);
  const asked: Asked = {
    method: request.method!,
    path: inApi ? pathname.slice(apiBase.length) : pathname,
    headers: request.headers,
    query: searchParams,
    body: request.headers['content-type']?.includes('json') ? await readJson(request) : {},
    params: {},
    uid: 0,
  };
  return { asked, inApi };
}

async function readJson(request: IncomingMessage) {
  try {
    return JSON.parse((await text(request)) || '{}') as Record<string, unknown>;
  } catch {
    throw new Refusal(400, 'INVALID_BODY', 'The body is not JSON');
  }
}

function refusalOf(failure: unknown) {
  if (failure instanceof Refusal) return failure;
  console.error(failure);
  return new Refusal(500, 'INTERNAL_ERROR', String(failure));
}

function send(response: ServerResponse, body: object, status = 200) {
  response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(body));
}
