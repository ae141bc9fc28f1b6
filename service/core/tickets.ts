import { randomBytes } from 'node:crypto';
import { HttpError } from './httpError.ts';

/** Issues secret tickets, each for some content. A ticket can be used once within its lifetime. */
export class Tickets<Content> {
  readonly #open = new Map<string, { content: Content; expiresAt: number }>();

  constructor(readonly lifetimeSeconds: number) {}

  issue(content: Content) {
    const ticket = randomBytes(32).toString('base64url');
    this.#open.set(ticket, { content, expiresAt: Date.now() + this.lifetimeSeconds * 1000 });
    return ticket;
  }

  /** Returns the content for a ticket, or undefined if the ticket was used or has expired. */
  take(ticket: string) {
    const found = this.#open.get(ticket);
    this.#open.delete(ticket);
    return found && found.expiresAt > Date.now() ? found.content : undefined;
  }

  redeem(ticket: string) {
    const content = this.take(ticket);
    if (content !== undefined) return content;
    throw new HttpError(400, 'AUTH_TICKET_INVALID', 'The ticket was used or has expired');
  }
}
