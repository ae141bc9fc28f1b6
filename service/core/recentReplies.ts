import { createHash } from 'node:crypto';
import { IdempotencyConflict } from './httpError.ts';
import type { ApiRequest, Reply } from './routeTypes.ts';

/** The number of replies in memory. The reply to each corrected line of a transcript contains the whole transcript. */
const mostReplies = 100;

/**
 * Returns the key by which a repeated request is recognized. Clients send it in a header, in the query or in the body.
 */
export function idempotencyKey({ headers, query, body }: ApiRequest) {
  const member = body.idempotency as { key?: string } | undefined;
  return headers['idempotency-key'] ?? query.get('idempotency[key]') ?? member?.key;
}

/** Marks a reply as a repeated one, if its message has a field for that. */
const asReplayed = ({ body }: Reply): Reply => ({
  body: 'idempotency' in body ? { ...body, idempotency: { replayed: true } } : body,
});

/** Remembers the newest replies to requests with an idempotency key, so that a repeated request gets the same reply. */
export class RecentReplies {
  /** `request` is a hash of the request's body and query. */
  readonly #replies = new Map<string, { request: string; reply: Promise<Reply> }>();

  /**
   * Returns the reply to an earlier request with this key, or else handles the request. A request whose first attempt
   * failed is handled again.
   */
  async once(key: string, call: ApiRequest, handle: () => Promise<Reply>): Promise<Reply> {
    const id = `${call.uid} ${call.method} ${call.path} ${key}`;
    const content = JSON.stringify([call.body, String(call.query)]);
    const request = createHash('sha256').update(content).digest('hex');
    const earlier = this.#replies.get(id);
    if (earlier && earlier.request !== request) throw new IdempotencyConflict();
    if (earlier) return asReplayed(await earlier.reply);
    const reply = handle();
    this.#replies.set(id, { request, reply });
    const [oldestId] = this.#replies.keys();
    if (this.#replies.size > mostReplies) this.#replies.delete(oldestId!);
    reply.catch(() => this.#replies.delete(id));
    return reply;
  }

  /** Forgets all replies. Needed before a deletion, because they may contain what is deleted. */
  clear() {
    this.#replies.clear();
  }
}
