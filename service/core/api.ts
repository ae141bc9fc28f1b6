import { readAccessToken } from './accessToken.ts';
import type { ApiRequest, Route, Caller, EventStreamRoute, Reply } from './routeTypes.ts';
import { HttpError, IdempotencyConflict, PermanentlyNotFound } from './httpError.ts';
import { RouteMatcher } from './routeMatcher.ts';
import type { State } from './state.ts';

/** What would outlast the visit of an administrator who acts as the user, or be noted in the user's name. */
const forOwnersOnly = /^(\w+ \/(auth|admin)\/|DELETE \/users\/me$)/;

/** The user whom the token names; refuses callers who may not ask. */
export function identify(
  state: State,
  caller: Caller,
  { method, path }: ApiRequest,
  token: string | null | undefined,
) {
  const { uid, actor } = (token && readAccessToken(state, token)) || {};
  if (uid && state.table('accounts').get(uid)) {
    if (actor === undefined || !forOwnersOnly.test(`${method} ${path}`)) return uid;
    if (caller === 'user')
      throw new HttpError(403, 'IMPERSONATION_NOT_ALLOWED', 'Only the owner of the account may');
  }
  if (caller === 'anyone') return 0;
  throw new HttpError(401, 'AUTH_TOKEN_INVALID', 'Sign in first');
}

/** Below the address, so that all answers about something can be found. */
const answerId = (uid: number, path: string, request = '') => `${uid} ${path}/${request}`;

/**
 * Forgets what was answered about what stood at the address, and in which answers else it is named. Their keys stay: what
 * is deleted is not made anew by who repeats a request.
 */
export function forgetAnswers(state: State, uid: number, path: string) {
  const answers = state.table<StoredAnswer>('answers');
  answers.deleteUnder(answerId(uid, path));
  answers.deleteUnder(`${uid} ${path}:`);
  const [, parent = '', id = ''] = /^(.*)\/(.*)$/.exec(path) ?? [];
  // Others have the same number.
  const place = /^\d+$/.test(id) ? answerId(uid, parent) : '';
  for (const key of answers.ids(uid).filter((each) => each.startsWith(place))) {
    const { reply, ...about } = answers.get(key)!;
    if (JSON.stringify(reply?.body ?? '').includes(`"${id}"`)) answers.put(key, about);
  }
}

/** The key under which a caller repeats the same request, wherever it stands. */
function idempotencyKey({ headers, query, body }: ApiRequest) {
  const member = body.idempotency as { key?: string } | undefined;
  return headers['idempotency-key'] ?? query.get('idempotency[key]') ?? member?.key;
}

/** Of each user. */
const keptAnswers = 300;

/** Whoever repeats a request because its answer was lost does so within minutes. */
const secretsKeptMs = 10 * 60_000;

interface StoredAnswer {
  uid: number;
  /** Digest of the request. */
  body: string;
  /** Absent where the answer can be read again, or tells of what is deleted. */
  reply?: Reply;
}

/** Says that the answer is a stored one, where the reply has a place for it. */
const asReplayed = ({ body }: Reply): Reply => ({
  body: 'idempotency' in body ? { ...body, idempotency: { replayed: true } } : body,
});

/** Answers the calls of all controllers. */
export class Api {
  #routes = new RouteMatcher<Route>([]);
  #eventRoutes = new RouteMatcher<EventStreamRoute>([]);
  readonly #answers;
  /** Answers that are not written down: not yet, or never because they are secret. */
  readonly #unwritten = new Map<string, { body: string; reply: Promise<Reply> }>();

  constructor(private readonly state: State) {
    this.#answers = state.table<StoredAnswer>('answers');
  }

  /** Controllers have the API in their context, so it gets their routes after they were created. */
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

  /** Sends a request in the name of the user, as their client would. */
  as(uid: number, address: string, body: object) {
    const [method = '', target = ''] = address.split(' ');
    const { pathname: path, searchParams: query } = new URL(target, 'http://service');
    const request = { method, path, query, body: { ...body }, headers: {}, params: {} };
    return this.answer({ ...request, uid, visitor: () => String(uid) });
  }

  /** The events that answer the request, if it is answered with events. */
  follow(call: ApiRequest) {
    const route = this.#eventRoutes.find(`${call.method} ${call.path}`);
    if (!route) return undefined;
    const [, , caller, follow] = route.entry;
    return follow(this.#known(call, caller, route.params));
  }

  async answer(call: ApiRequest): Promise<Reply> {
    const address = `${call.method} ${call.path}`;
    const route = this.#routes.find(address);
    if (!route) {
      console.warn(`Not known here: ${address}`);
      throw new HttpError(404, 'UNKNOWN_ADDRESS', `${address} is not known here`);
    }
    const [, , caller, answer] = route.entry;
    const known = this.#known(call, caller, route.params);
    const key = known.uid && idempotencyKey(call);
    return key ? this.#once(String(key), known, route.entry) : this.#carryOut(answer, known);
  }

  /** What is deleted stays so, and no earlier answer tells of it. */
  async #carryOut(answer: Route[3], call: ApiRequest) {
    if (call.method !== 'DELETE') return answer(call);
    const reply = await this.state.withCopy(() => answer(call));
    this.state.withCopy(() => forgetAnswers(this.state, call.uid, call.path));
    return reply;
  }

  /** The same key gets the same answer; what was refused may be tried again. */
  async #once(key: string, call: ApiRequest, [, , , answer, readAgain]: Route) {
    const { uid, method, path } = call;
    const id = answerId(uid, path, `${method} ${key}`);
    const body = this.state.sign('request', JSON.stringify([call.body, String(call.query)]));
    const earlier = this.#unwritten.get(id) ?? this.#answers.get(id);
    if (earlier && earlier.body !== body) throw new IdempotencyConflict();
    if (earlier) {
      const told = (await earlier.reply) ?? readAgain?.(call);
      if (told) return asReplayed(told);
      throw new PermanentlyNotFound('RESOURCE_DELETED', 'What the request has made is deleted');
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
      // On a full disk, what was done is done all the same.
      console.error(failure);
    }
  }
}
