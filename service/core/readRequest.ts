import { randomBytes } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { ApiRequest } from './routeTypes.ts';
import { HttpError } from './httpError.ts';

const daysKept = 90;

/** The visitor whom the site's cookie names, if the service gave it out. A new one gets a cookie with the answer. */
function visitorOf(request: IncomingMessage, response?: ServerResponse): string {
  const [, known] =
    /(?:^|;\s*)visitor=([\da-f]{32})(?:;|$)/.exec(request.headers.cookie ?? '') ?? [];
  if (known) return known;
  const visitor = randomBytes(16).toString('hex');
  const about = `Path=/; Max-Age=${daysKept * 24 * 60 * 60}; HttpOnly; SameSite=Lax`;
  response?.setHeader('Set-Cookie', `visitor=${visitor}; ${about}`);
  return visitor;
}

const apiBase = '/api/v1';
const ownHosts = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;
/** Other types than this a foreign page may send without being allowed to. */
const jsonType = /^application\/([\w.-]+\+)?json\b/i;
/** Several times the largest thing that clients send as JSON: a picture of two megabytes. */
const longestBody = 16 * 1024 * 1024;

/** The address that is asked for. One that begins with two slashes names no other host. */
export function addressOf({ url }: IncomingMessage) {
  try {
    return new URL(`http://localhost${url}`);
  } catch {
    throw new HttpError(400, 'INVALID_ADDRESS', 'The address is none');
  }
}

/** Reads a request; an address below the API's base path loses that path. */
export async function readRequest(request: IncomingMessage, response?: ServerResponse) {
  // A foreign site that lets its own name lead here must not read what is kept here.
  if (!ownHosts.test(request.headers.host ?? '')) {
    throw new HttpError(403, 'FOREIGN_HOST', 'The service answers on this machine only');
  }
  const { pathname, searchParams } = addressOf(request);
  const inApi = pathname.startsWith(`${apiBase}/`);
  // What is written into the object store may be JSON too, and stays as it is.
  const isJson =
    !pathname.startsWith('/objects/') && jsonType.test(request.headers['content-type'] ?? '');
  let visitor: string | undefined;
  const call: ApiRequest = {
    method: request.method!,
    path: inApi ? pathname.slice(apiBase.length) : pathname,
    headers: request.headers,
    query: searchParams,
    body: isJson ? asMembers(await readText(request)) : {},
    params: {},
    uid: 0,
    visitor: () => (visitor ??= visitorOf(request, response)),
  };
  return { call, inApi };
}

async function readText(request: IncomingMessage) {
  const parts: Buffer[] = [];
  let length = 0;
  // Who is refused still wants to read why.
  for await (const part of request.iterator({ destroyOnReturn: false }) as AsyncIterable<Buffer>) {
    length += part.length;
    if (length > longestBody) throw new HttpError(413, 'BODY_TOO_LARGE', 'The body is too long');
    parts.push(part);
  }
  return Buffer.concat(parts).toString();
}

function asMembers(text: string) {
  try {
    // "null" and "7" are JSON too, but have no members.
    return { ...(JSON.parse(text || '{}') as Record<string, unknown>) };
  } catch {
    throw new HttpError(400, 'INVALID_BODY', 'The body is not JSON');
  }
}
