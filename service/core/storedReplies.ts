import { IdempotencyConflict, PermanentlyNotFound } from './httpError.ts';
import type { ApiRequest, Reply, Route } from './routeTypes.ts';
import type { State } from './state.ts';

interface StoredReply {
  uid: number;
  /** Signature of the request's body and query. A different request with the same key is refused. */
  body: string;
  /** Undefined if the reply can be created again, or if it contained a resource that was deleted. */
  reply?: Reply;
}

/** The number of replies that are stored for each user. */
const mostReplies = 300;

/** How long secret replies stay in memory. If a response is lost, clients repeat the request within minutes. */
const secretsKeptMs = 10 * 60_000;

const tableOf = (state: State) => state.table<StoredReply>('answers');

/**
 * Begins with the user's id and the URL path, so that all stored replies for a path can be deleted by prefix.
 */
const idOf = (uid: number, path: string, request = '') => `${uid} ${path}/${request}`;

/**
 * Returns the key by which a repeated request is recognized. Clients send it in a header, in the query or in the body.
 */
export function idempotencyKey({ headers, query, body }: ApiRequest) {
  const member = body.idempotency as { key?: string } | undefined;
  return headers['idempotency-key'] ?? query.get('idempotency[key]') ?? member?.key;
}

/**
 * Removes a deleted resource from the stored replies. Replies to requests with its path are deleted. Other replies that
 * contain it lose their content but keep their idempotency keys, so that a repeated request doesn't create the resource
 * again.
 */
export function forgetReplies(state: State, uid: number, path: string) {
  const replies = tableOf(state);
  replies.deleteUnder(idOf(uid, path));
  replies.deleteUnder(`${uid} ${path}:`);
  const [, parent = '', id = ''] = /^(.*)\/(.*)$/.exec(path) ?? [];
  // Resources of different kinds can have the same number as their id. So for a number, search only the replies of the
  // same kind.
  const idStart = /^\d+$/.test(id) ? idOf(uid, parent) : '';
  for (const replyId of replies.ids(uid).filter((each) => each.startsWith(idStart))) {
    const { reply, ...request } = replies.get(replyId)!;
    if (JSON.stringify(reply?.body ?? '').includes(`"${id}"`)) replies.put(replyId, request);
  }
}

/** Marks a reply as a stored one, if its message has a field for that. */
const asReplayed = ({ body }: Reply): Reply => ({
  body: 'idempotency' in body ? { ...body, idempotency: { replayed: true } } : body,
});

/** Stores the replies to requests with an idempotency key, so that a repeated request gets the same reply. */
export class StoredReplies {
  readonly #stored;
  /** Replies that are only in memory: those of requests that are still being handled, and secret ones. */
  readonly #inMemory = new Map<string, { body: string; reply: Promise<Reply> }>();

  constructor(private readonly state: State) {
    this.#stored = tableOf(state);
  }

  /**
   * Returns the reply to an earlier request with this key, or else handles the request. A request whose first attempt
   * failed is handled again. `readAgain` creates replies that must not be stored.
   */
  async once(
    key: string,
    call: ApiRequest,
    handle: () => Promise<Reply>,
    readAgain: Route[4],
  ): Promise<Reply> {
    const { uid, method, path } = call;
    const id = idOf(uid, path, `${method} ${key}`);
    const body = this.state.sign('request', JSON.stringify([call.body, String(call.query)]));
    const earlier = this.#inMemory.get(id) ?? this.#stored.get(id);
    if (earlier && earlier.body !== body) throw new IdempotencyConflict();
    if (earlier) {
      const earlierReply = (await earlier.reply) ?? readAgain?.(call);
      if (earlierReply) return asReplayed(earlierReply);
      throw new PermanentlyNotFound(
        'RESOURCE_DELETED',
        'The resource that this request created was deleted',
      );
    }
    const reply = handle();
    this.#inMemory.set(id, { body, reply });
    try {
      const { isSecret } = await reply;
      if (isSecret) setTimeout(() => this.#inMemory.delete(id), secretsKeptMs).unref();
      else this.#store(id, { uid, body, reply: readAgain ? undefined : await reply });
    } catch (failure) {
      this.#inMemory.delete(id);
      throw failure;
    }
    return reply;
  }

  #store(id: string, reply: StoredReply) {
    try {
      this.#stored.put(id, reply);
      for (const oldId of this.#stored.ids(reply.uid).slice(0, -mostReplies))
        this.#stored.delete(oldId);
      this.#inMemory.delete(id);
    } catch (failure) {
      // If the disk is full, the reply stays in memory. The request itself has succeeded.
      console.error(failure);
    }
  }
}
