import { randomBytes } from 'node:crypto';
import { HttpError } from './httpError.ts';

/** Secrets that stand for something, for a few minutes and for one use. */
export class Tickets<Content> {
  readonly #open = new Map<string, { content: Content; expiresAt: number }>();

  constructor(readonly lifetimeSeconds: number) {}

  issue(content: Content) {
    const ticket = randomBytes(32).toString('base64url');
    this.#open.set(ticket, { content, expiresAt: Date.now() + this.lifetimeSeconds * 1000 });
    return ticket;
  }

  /** What the ticket stands for, if it is good. */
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
