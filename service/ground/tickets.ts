/*
 * Keeps contents in memory under random keys, each of which `redeem` accepts once and only before
 * it expires.
 */
import { randomBytes } from 'node:crypto';
import { Refusal } from './refusal.ts';

/** Secrets that stand for something, for a few minutes and for one use. */
export class Tickets<Content> {
  readonly #open = new Map<string, { content: Content; expiresAt: number }>();

  constructor(readonly lifetimeSeconds: number) {}

  issue(content: Content) {
    const ticket = randomBytes(32).toString('base64url');
    this.#open.set(ticket, { content, expiresAt: Date.now() + this.lifetimeSeconds * 1000 });
    return ticket;
  }

  redeem(ticket: string) {
    const found = this.#open.get(ticket);
    // Removed before the time is checked, so any attempt uses the ticket up, and a second one is
    // refused like an unknown ticket.
    this.#open.delete(ticket);
    if (found && found.expiresAt > Date.now()) return found.content;
    throw new Refusal(400, 'AUTH_TICKET_INVALID', 'The ticket was used or has expired');
  }
}
