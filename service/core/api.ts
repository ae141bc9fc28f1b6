import { readAccessToken } from './accessToken.ts';
import { HttpError } from './httpError.ts';
import { idempotencyKey, RecentReplies } from './recentReplies.ts';
import { RouteMatcher } from './routeMatcher.ts';
import type { ApiRequest, Route, Caller, EventStreamRoute, Reply } from './routeTypes.ts';
import type { State } from './state.ts';

/** Returns the id of the user who sends a request, or 0 for a guest. Throws if guests may not send this request. */
export function identify(state: State, caller: Caller, token: string | null | undefined) {
  const uid = token && readAccessToken(state, token);
  if (uid && state.table('accounts').get(uid)) return uid;
  if (caller === 'anyone') return 0;
  throw new HttpError(401, 'AUTH_TOKEN_INVALID', 'Sign in first');
}

/** Passes requests to the controllers, and checks who sends them. */
export class Api {
  #routes = new RouteMatcher<Route>([]);
  #eventRoutes = new RouteMatcher<EventStreamRoute>([]);
  readonly recentReplies = new RecentReplies();

  constructor(private readonly state: State) {}

  /**
   * Adds the routes of all controllers. Controllers need the API when they are created, so the constructor can't get
   * their routes.
   */
  addRoutes(calls: Route[], eventStreams: EventStreamRoute[]) {
    this.#routes = new RouteMatcher(calls.map((call) => [`${call[0]} ${call[1]}`, call] as const));
    this.#eventRoutes = new RouteMatcher(
      eventStreams.map((stream) => [`${stream[0]} ${stream[1]}`, stream] as const),
    );
  }

  /** Returns the request with the parameters from its path and the id of its user. */
  #identified(call: ApiRequest, caller: Caller, params: ApiRequest['params']) {
    const token = call.headers.authorization?.replace(/^Bearer /, '');
    return { ...call, params, uid: call.uid || identify(this.state, caller, token) };
  }

  /** Handles a request in the name of a user, as if their client had sent it. */
  as(uid: number, address: string, body: object) {
    const [method = '', target = ''] = address.split(' ');
    const { pathname: path, searchParams: query } = new URL(target, 'http://service');
    const request = { method, path, query, body: { ...body }, headers: {}, params: {} };
    return this.answer({ ...request, uid, visitor: () => String(uid) });
  }

  /** Returns the events for a request, or undefined if the path has no event stream. */
  follow(call: ApiRequest) {
    const route = this.#eventRoutes.find(`${call.method} ${call.path}`);
    if (!route) return undefined;
    const [, , caller, openSocket] = route.entry;
    return openSocket(this.#identified(call, caller, route.params));
  }

  async answer(call: ApiRequest): Promise<Reply> {
    const address = `${call.method} ${call.path}`;
    const route = this.#routes.find(address);
    if (!route) {
      console.warn(`Unknown path: ${address}`);
      throw new HttpError(404, 'UNKNOWN_ADDRESS', `The service has no path ${address}`);
    }
    const [, , caller, answer] = route.entry;
    const identifiedCall = this.#identified(call, caller, route.params);
    const handle = () => this.#handle(answer, identifiedCall);
    const key = identifiedCall.uid && idempotencyKey(call);
    return key ? this.recentReplies.once(String(key), identifiedCall, handle) : handle();
  }

  async #handle(answer: Route[3], call: ApiRequest) {
    if (call.method !== 'DELETE') return answer(call);
    this.recentReplies.clear();
    return this.state.transact(() => answer(call));
  }
}
