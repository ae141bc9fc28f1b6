import { readAccessToken } from './accessToken.ts';
import type { ApiRequest, Route, Caller, EventStreamRoute, Reply } from './routeTypes.ts';
import { HttpError, IdempotencyConflict, PermanentlyNotFound } from './httpError.ts';
import { RouteMatcher } from './routeMatcher.ts';
import type { State } from './state.ts';

/**
 * Requests that an administrator can't send while acting as a user: for sign-in, administration and the deletion of the
 * account.
 */
const forOwnersOnly = /^(\w+ \/(auth|admin)\/|DELETE \/users\/me$)/;

/** Returns the id of the user who sends a request, or 0 for a guest. Throws if the caller may not send this request. */
export function identify(
  state: State,
  caller: Caller,
  { method, path }: ApiRequest,
  token: string | null | undefined,
) {
  const { uid, actor } = (token && readAccessToken(state, token)) || {};
  if (uid && state.table('accounts').get(uid)) {
    if (actor === undefined || !forOwnersOnly.test(`${method} ${path}`)) return uid;
    if (caller !== 'anyone')
      throw new HttpError(
        403,
        'IMPERSONATION_NOT_ALLOWED',
        'Only the owner of the account may do this',
      );
  }
  if (caller === 'anyone') return 0;
  throw new HttpError(401, 'AUTH_TOKEN_INVALID', 'Sign in first');
}

/**
 * The key begins with the user's id and the URL path, so that all stored responses for a path can be deleted by prefix.
 */
const answerId = (uid: number, path: string, request = '') => `${uid} ${path}/${request}`;

/**
 * Removes a deleted resource from the stored responses. Their idempotency keys stay, so that a repeated request doesn't
 * create the resource again.
 */
export function forgetAnswers(state: State, uid: number, path: string) {
  const answers = state.table<StoredAnswer>('answers');
  answers.deleteUnder(answerId(uid, path));
  answers.deleteUnder(`${uid} ${path}:`);
  const [, parent = '', id = ''] = /^(.*)\/(.*)$/.exec(path) ?? [];
  // Resources of different kinds can have the same number as their id. So for a number, search only the responses of
  // the same kind.
  const keyStart = /^\d+$/.test(id) ? answerId(uid, parent) : '';
  for (const key of answers.ids(uid).filter((each) => each.startsWith(keyStart))) {
    const { reply, ...about } = answers.get(key)!;
    if (JSON.stringify(reply?.body ?? '').includes(`"${id}"`)) answers.put(key, about);
  }
}

/**
 * Returns the key by which a repeated request is recognized. Clients send it in a header, in the query or in the body.
 */
function idempotencyKey({ headers, query, body }: ApiRequest) {
  const member = body.idempotency as { key?: string } | undefined;
  return headers['idempotency-key'] ?? query.get('idempotency[key]') ?? member?.key;
}

/** The number of responses that are stored for each user. */
const keptAnswers = 300;

/** How long secret responses stay in memory. If a response is lost, clients repeat the request within minutes. */
const secretsKeptMs = 10 * 60_000;

interface StoredAnswer {
  uid: number;
  /** Signature of the request's body and query. A different request with the same key is refused. */
  body: string;
  /** Undefined if the response can be created again, or if it contained a resource that was deleted. */
  reply?: Reply;
}

/** Marks a response as a stored one, if its message has a field for that. */
const asReplayed = ({ body }: Reply): Reply => ({
  body: 'idempotency' in body ? { ...body, idempotency: { replayed: true } } : body,
});

/** Passes requests to the controllers, and returns stored responses to repeated requests. */
export class Api {
  #routes = new RouteMatcher<Route>([]);
  #eventRoutes = new RouteMatcher<EventStreamRoute>([]);
  readonly #answers;
  /** Responses that are only in memory: those of requests that are still being handled, and secret ones. */
  readonly #unwritten = new Map<string, { body: string; reply: Promise<Reply> }>();

  constructor(private readonly state: State) {
    this.#answers = state.table<StoredAnswer>('answers');
  }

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

  #known(call: ApiRequest, caller: Caller, params: ApiRequest['params']) {
    const token = call.headers.authorization?.replace(/^Bearer /, '');
    return { ...call, params, uid: call.uid || identify(this.state, caller, call, token) };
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
    return openSocket(this.#known(call, caller, route.params));
  }

  async answer(call: ApiRequest): Promise<Reply> {
    const address = `${call.method} ${call.path}`;
    const route = this.#routes.find(address);
    if (!route) {
      console.warn(`Unknown path: ${address}`);
      throw new HttpError(404, 'UNKNOWN_ADDRESS', `The service has no path ${address}`);
    }
    const [, , caller, answer] = route.entry;
    const knownCall = this.#known(call, caller, route.params);
    const key = knownCall.uid && idempotencyKey(call);
    return key
      ? this.#once(String(key), knownCall, route.entry)
      : this.#carryOut(answer, knownCall);
  }

  /** Handles a request. A deletion is also applied to the backup of the database and to the stored responses. */
  async #carryOut(answer: Route[3], call: ApiRequest) {
    if (call.method !== 'DELETE') return answer(call);
    const reply = await this.state.withBackup(() => answer(call));
    this.state.withBackup(() => forgetAnswers(this.state, call.uid, call.path));
    return reply;
  }

  /**
   * Handles a request with an idempotency key. A repeated request gets the same response, unless the first attempt
   * failed.
   */
  async #once(key: string, call: ApiRequest, [, , , answer, readAgain]: Route) {
    const { uid, method, path } = call;
    const id = answerId(uid, path, `${method} ${key}`);
    const body = this.state.sign('request', JSON.stringify([call.body, String(call.query)]));
    const earlier = this.#unwritten.get(id) ?? this.#answers.get(id);
    if (earlier && earlier.body !== body) throw new IdempotencyConflict();
    if (earlier) {
      const earlierReply = (await earlier.reply) ?? readAgain?.(call);
      if (earlierReply) return asReplayed(earlierReply);
      throw new PermanentlyNotFound(
        'RESOURCE_DELETED',
        'The resource that this request created was deleted',
      );
    }
    const reply = this.#carryOut(answer, call);
    this.#unwritten.set(id, { body, reply });
    try {
      const { isSecret } = await reply;
      if (isSecret) setTimeout(() => this.#unwritten.delete(id), secretsKeptMs).unref();
      else this.#write(id, { uid, body, reply: readAgain ? undefined : await reply });
    } catch (failure) {
      this.#unwritten.delete(id);
      throw failure;
    }
    return reply;
  }

  #write(id: string, answer: StoredAnswer) {
    try {
      this.#answers.put(id, answer);
      for (const old of this.#answers.ids(answer.uid).slice(0, -keptAnswers))
        this.#answers.delete(old);
      this.#unwritten.delete(id);
    } catch (failure) {
      // If the disk is full, the response stays in memory. The request itself has succeeded.
      console.error(failure);
    }
  }
}
