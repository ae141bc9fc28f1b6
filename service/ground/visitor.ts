import { randomBytes } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';

const daysKept = 90;

/** The visitor whom the site's cookie names. A new one gets a cookie with the answer. */
export function visitorOf(request: IncomingMessage, response?: ServerResponse): string {
  const [, known] = /(?:^|;\s*)visitor=(\w+)/.exec(request.headers.cookie ?? '') ?? [];
  if (known) return known;
  const visitor = randomBytes(16).toString('hex');
  const about = `Path=/; Max-Age=${daysKept * 24 * 60 * 60}; HttpOnly; SameSite=Lax`;
  response?.setHeader('Set-Cookie', `visitor=${visitor}; ${about}`);
  return visitor;
}
