import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { controllers } from './controllers.ts';
import { Api } from './core/api.ts';
import { serveFiles } from './core/clientFiles.ts';
import { expectUnlocked, unlockFolder, lockFolder } from './core/folderLock.mjs';
import { HttpError } from './core/httpError.ts';
import { answerObjectRequest } from './core/objectRequests.ts';
import { expectFreePort } from './core/portCheck.ts';
import { readRequest } from './core/readRequest.ts';
import { send, sendEvents, sendPage } from './core/responses.ts';
import type { ApiRequest } from './core/routeTypes.ts';
import { SocketServer } from './core/socketServer.ts';
import { skipRest } from './core/uploadForm.ts';
import { type Fault, FaultInjector } from './faultInjector.ts';
import { Processor } from './moments/processor.ts';
import { openStore } from './openStore.ts';
import { finishProjectDeletions } from './projects/deleteProject.ts';
import { withEditorCheck } from './projects/momentAccess.ts';
import { addSampleAccounts } from './sample/people.ts';
import { finishDeletions } from './signin/deleteAccount.ts';

export interface ServiceSettings {
  /** The folder for all data of the service. */
  data: string;
  /** With 0, the service uses any free port. */
  port: number;
  /** Set when the client is served from its source files, with hot reload. */
  dev?: boolean;
  /** Set when tests may cause faults and read the requests that the service has received. */
  scriptable?: boolean;
}

/** Starts the service: the API, its websockets and the files of the client, all on one port. */
export async function startService({ data, port, dev, scriptable }: ServiceSettings) {
  await expectUnlocked(data);
  await expectFreePort(port);
  // Never close an idle connection, because the client may be sending the next request at the same time. Uploads may
  // take long, so requests have no time limit.
  const server = createServer({ keepAliveTimeout: 0, requestTimeout: 0 }, (request, response) => {
    void ready.then(() => answer(request, response));
  });
  server.on('upgrade', (request, connection, head) => {
    void ready.then(() => openSocket(request, connection, head));
  });
  // Open the port first, so that a second service fails at once. Requests wait until this service is ready.
  let setReady = () => {};
  const ready = new Promise<void>((resolve) => (setReady = resolve));
  server.listen(port, '127.0.0.1');
  await once(server, 'listening');
  const address = server.address() as AddressInfo;
  lockFolder(data, address.port);

  const store = openStore(data);
  const { state } = store;
  // Start even if the disk is too full to delete the remaining data of deleted accounts. Nobody can access this data.
  await finishDeletions(store).catch(console.error);
  // All controllers share this object, because a test may set its `processingHeld` at any time.
  const api = new Api(state);
  const context = Object.assign(store, { processor: new Processor(store), api });
  const members = controllers.map((controller) => controller(context));
  await addSampleAccounts(store);
  const calls = members
    .flatMap((member) => member.calls)
    .map((call) => withEditorCheck(context, call));
  const streams = members.flatMap((member) => member.streams ?? []);
  const eventStreams = members.flatMap((member) => member.eventStreams ?? []);
  const pages = new Map(members.flatMap((member) => member.pages ?? []));
  api.addRoutes(calls, eventStreams);
  const sockets = new SocketServer(state, streams);
  const script = scriptable ? new FaultInjector(store, sockets) : undefined;
  // The build tool takes a while to load, so it is loaded only for hot reload.
  const client = dev
    ? await (await import('./core/clientSources.ts')).serveSources(server)
    : serveFiles('.client');

  async function answerCall(call: ApiRequest, response: ServerResponse, fault: Fault) {
    const events = fault.events ?? api.follow(call);
    if (events) return sendEvents(response, events, fault.cutAfter);
    const { body } = await api.answer(call);
    send(response, body);
  }

  async function handle(request: IncomingMessage, response: ServerResponse) {
    const { call, inApi } = await readRequest(request, response);
    const control = script?.control(call);
    if (control) return send(response, control);
    if (inApi) script?.note(call);
    const fault = (await script?.next(call)) ?? {};
    if (fault.drop === 'answer') response.writeHead = () => response.destroy();
    if (fault.drop === 'request') request.socket.destroy();
    else if (fault.body) send(response, fault.body, fault.status);
    else if (fault.status) throw asScripted(fault.status);
    else if (inApi) await answerCall(call, response, fault);
    else if (pages.has(call.path)) sendPage(response, pages.get(call.path)!(call));
    else if (call.path.startsWith('/objects/')) await answerObjectRequest(store, request, response);
    else await client.answer(request, response);
  }

  async function answer(request: IncomingMessage, response: ServerResponse) {
    const traceId = randomBytes(16).toString('hex');
    response.setHeader('X-Trace-Id', traceId);
    try {
      await handle(request, response);
    } catch (failure) {
      const refusal = refusalOf(failure);
      // Most clients read the response only after they have sent the whole body, so read the rest of it.
      void skipRest(request);
      if (response.headersSent) response.destroy();
      else send(response, refusal.body(traceId), refusal.status);
    }
  }

  async function openSocket(request: IncomingMessage, connection: Duplex, head: Buffer) {
    // Without this listener, a client that disconnects would end the process.
    connection.on('error', () => undefined);
    try {
      const { call, inApi } = await readRequest(request);
      // Hot reload handles its own websocket on the same port.
      if (!inApi && dev) return;
      script?.note(call);
      const fault = (await script?.next(call)) ?? {};
      if (fault.drop) connection.destroy();
      else if (fault.status) throw asScripted(fault.status);
      else sockets.open(request, connection, head, call, fault.close);
    } catch (failure) {
      connection.end(`HTTP/1.1 ${refusalOf(failure).status} Refused\r\n\r\n`);
    }
  }

  setReady();
  store.search.index.update().catch(console.error);
  finishProjectDeletions(store).catch(console.error);
  return {
    port: address.port,
    async close() {
      sockets.close();
      await client.close();
      server.closeAllConnections();
      store.search.index.close();
      state.close();
      unlockFolder(data);
      // Close the port last, because the next service on this port may open the same folder.
      server.close();
      await once(server, 'close');
    },
  };
}

const asScripted = (status: number) => new HttpError(status, 'SCRIPTED', 'Refused on request');

function refusalOf(failure: unknown) {
  if (failure instanceof HttpError) return failure;
  console.error(failure);
  return new HttpError(500, 'INTERNAL_ERROR', String(failure));
}
