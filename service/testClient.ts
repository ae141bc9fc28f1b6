/*
 * Runs a service on its own data folder and talks to it over HTTP and websockets, as a client
 * would. `start` has to come first, because it sets the service whose port the requests need, and
 * the token that they send by default. Requests with a JSON body share `#send`, while the file
 * itself goes as a form to the address that the service hands out.
 */
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { DescMessage, MessageInitShape, MessageShape } from '@bufbuild/protobuf';
import { vi } from 'vitest';
import { WebSocket } from 'ws';
import { create, fromBinary, toBinary } from '#schema/runtime.ts';
import { samplePassword } from './sample/password.ts';
import { startService } from './service.ts';
import type { Tokens } from './testControls.ts';

/** Starts a service for a test, and sends requests to it. */
export class TestClient {
  #service?: Awaited<ReturnType<typeof startService>>;
  /** The token of the sample user. */
  accessToken = '';
  language = 'en';

  /**
   * `stop` deletes this folder, even if the caller passed it in.
   */
  constructor(readonly folder = mkdtempSync(join(tmpdir(), 'vorlane-service-'))) {}

  /**
   * With port 0 the system picks a free port, which can differ after `restart`. Read it anew for
   * each request instead of keeping it.
   */
  get port() {
    return this.#service!.port;
  }

  async start() {
    vi.spyOn(console, 'log').mockReturnValue();
    this.#service = await startService({ data: this.folder, port: 0, scriptable: true });
    this.accessToken = (await this.signIn('sam@example.com')).accessToken;
  }

  /**
   * `meanwhile` runs while the service is closed, so it can change the files in the folder. It
   * isn't awaited, so its work must be synchronous.
   */
  async restart(meanwhile = () => {}) {
    await this.#service!.close();
    meanwhile();
    await this.start();
  }

  async stop() {
    await this.#service!.close();
    rmSync(this.folder, { recursive: true });
  }

  async signIn(email: string) {
    const { body } = await this.ask('POST /auth/login', { email, password: samplePassword });
    return body.tokens as Tokens;
  }

  /**
   * A refused request doesn't throw: the caller gets the status and must check it. The response
   * has to be JSON, or parsing it rejects.
   */
  ask = async (call: string, body?: object, token = this.accessToken) => {
    const reply = await this.#send(call, body, token);
    return { status: reply.status, body: (await reply.json()) as Record<string, unknown> };
  };

  /** Sends a request, and returns the events of the response as text. */
  async follow(path: string, body: object) {
    // `text` resolves only once the response has ended, so the result holds the events of the
    // whole stream.
    return (await this.#send(`POST ${path}`, body, this.accessToken)).text();
  }

  /** Uploads a file without completing the upload, and returns the id of the upload. */
  async upload(content: Buffer, about: object) {
    const sha256 = createHash('sha256').update(content).digest('hex');
    // `about` is spread over these defaults, so a test can replace any of them, for example
    // `source_type` for a picture.
    const file = { filename: 'file', source_type: 'audio', size_bytes: content.length, sha256 };
    const ticket = (await this.ask('POST /moment-assets/uploads:initiate', { ...file, ...about }))
      .body as { uploadId: string; uploadUrl: string; formFields: Record<string, string> };
    const form = new FormData();
    for (const [name, value] of Object.entries(ticket.formFields)) form.append(name, value);
    form.append('file', new Blob([new Uint8Array(content)]));
    await fetch(ticket.uploadUrl, { method: 'POST', body: form });
    return ticket.uploadId;
  }

  /** Uploads a file, and returns the id with which moments can use it. */
  async store(content: Buffer, about: object) {
    const uploadId = await this.upload(content, about);
    const done = await this.ask(`POST /moment-assets/uploads/${uploadId}:complete`, {});
    return (done.body.asset as { id: string }).id;
  }

  #send(call: string, body: object | undefined, token: string) {
    // 'POST /auth/login' becomes a POST to /api/v1/auth/login, while a path such as /__local/reset
    // is used without the prefix.
    const [method, path] = call.split(' ');
    const base = `http://localhost:${this.port}${path!.startsWith('/__') ? '' : '/api/v1'}`;
    return fetch(base + path, {
      method,
      headers: {
        'Content-Type': 'application/json',
        'Accept-Language': this.language,
        Authorization: `Bearer ${token}`,
      },
      body: body && JSON.stringify(body),
    });
  }

  /** Opens a websocket. `sent` and `heard` are the types of the messages in each direction. */
  async connect<Sent extends DescMessage, Heard extends DescMessage>(
    path: string,
    protocol: string,
    sent: Sent,
    heard: Heard,
    token = this.accessToken,
  ) {
    const address = `ws://localhost:${this.port}/api/v1${path}`;
    const socket = new WebSocket(`${address}?access_token=${token}`, protocol);
    const messages: MessageShape<Heard>[] = [];
    // Listen before waiting for `open`, or a message that the service sends immediately could be
    // lost.
    socket.on('message', (frame: Buffer) => messages.push(fromBinary(heard, frame)));
    await once(socket, 'open');
    // Created right away, so a test can still read the close code after the socket has closed.
    const closed = once(socket, 'close').then(([code]) => code as number);
    return {
      messages,
      closed,
      send: (message: MessageInitShape<Sent>) => socket.send(toBinary(sent, create(sent, message))),
      close: () => socket.close(),
    };
  }
}
