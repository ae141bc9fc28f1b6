import { EventEmitter, once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import type { ApiRequest } from './core/routeTypes.ts';
import type { SocketServer } from './core/socketServer.ts';
import { moveGrowthClock } from './growth/days.ts';
import type { Store } from './store.ts';

/** What the service does instead of responding as usual. */
export interface Fault {
  delayMs?: number;
  /** Set when the request has to wait until the test releases it. */
  held?: boolean;
  status?: number;
  body?: object;
  /** When to cut the connection: before the request is handled, or when its response is ready. */
  drop?: 'request' | 'answer';
  /** The code with which a websocket is closed as soon as it is open. */
  close?: number;
  /** The number of events after which the connection of an event stream is cut. */
  cutAfter?: number;
  /** The events that an event stream sends instead of its own. */
  events?: object[];
}

/** A fault for the next requests to a path, in which `*` stands for any text. */
interface ScriptedFault {
  match: { method?: string; path: string };
  times?: number;
  then: Fault;
}

export interface NotedRequest {
  method: string;
  path: string;
  query: Record<string, string>;
  body: unknown;
}

const escape = (text: string) => text.replaceAll(/[\\^$.+?()[\]{}|]/g, String.raw`\$&`);

/** Simulates faults for tests, and records all requests. */
export class FaultInjector {
  #faults: { address: RegExp; left: number; fault: Fault }[] = [];
  #requests: NotedRequest[] = [];
  readonly #bell = new EventEmitter().setMaxListeners(0);

  constructor(
    private readonly store: Store,
    private readonly sockets: SocketServer,
  ) {}

  note({ method, path, query, body }: ApiRequest) {
    this.#requests.push({ method, path, query: Object.fromEntries(query), body });
  }

  /** Returns the next fault for a request, after the fault's delay. */
  async next({ method, path }: ApiRequest): Promise<Fault> {
    const address = `${method} ${path}`;
    const scripted = this.#faults.find((each) => each.left > 0 && each.address.test(address));
    if (!scripted) return {};
    scripted.left -= 1;
    if (scripted.fault.delayMs) await wait(scripted.fault.delayMs);
    if (scripted.fault.held) await once(this.#bell, 'release');
    return scripted.fault;
  }

  /** Handles the requests with which tests control the service. Returns undefined for all other requests. */
  control({ method, path, body }: ApiRequest) {
    switch (`${method} ${path}`) {
      case 'POST /__local/script': {
        const { match, times = 1, then } = body as unknown as ScriptedFault;
        const address = escape(`${match.method ?? '*'} ${match.path}`).replaceAll('*', '.*');
        this.#faults.push({ address: new RegExp(`^${address}$`), left: times, fault: then });
        return {};
      }
      case 'POST /__local/reset':
        this.#faults = [];
        this.#requests = [];
        this.#bell.emit('release');
        return {};
      case 'POST /__local/hold-processing':
        this.store.processingHeld = once(this.#bell, 'release');
        return {};
      case 'POST /__local/release':
        this.#faults = this.#faults.filter(({ fault }) => !fault.held);
        this.#bell.emit('release');
        return {};
      case 'POST /__local/cut':
        this.sockets.close(body.code as number | undefined);
        return {};
      case 'POST /__local/settings':
        // With 0, a session ends as soon as a client sends the same refresh token twice.
        this.store.sessions.graceMs = Number(body.refreshGraceMs);
        return {};
      case 'POST /__local/growth-clock':
        return { now: moveGrowthClock(this.store, Number(body.days)) };
      case 'GET /__local/requests':
        return this.#requests;
      case 'GET /__local/codes':
        return this.store.codes.sent;
      default:
        return undefined;
    }
  }
}
