import { randomBytes } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { HttpError } from './httpError.ts';
import type { ApiRequest } from './routeTypes.ts';

const daysKept = 90;

/** Returns the visitor's id from the cookie. A new visitor gets a cookie with the response. */
function visitorOf(request: IncomingMessage, response?: ServerResponse): string {
  const [, visitorId] =
    /(?:^|;\s*)visitor=([\da-f]{32})(?:;|$)/.exec(request.headers.cookie ?? '') ?? [];
  if (visitorId) return visitorId;
  const visitor = randomBytes(16).toString('hex');
  const attributes = `Path=/; Max-Age=${daysKept * 24 * 60 * 60}; HttpOnly; SameSite=Lax`;
  response?.setHeader('Set-Cookie', `visitor=${visitor}; ${attributes}`);
  return visitor;
}

const apiBase = '/api/v1';
const ownHosts = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;
/** Only JSON is read, because browsers let any site send other content types to the service. */
const jsonType = /^application\/([\w.-]+\+)?json\b/i;
/** Size limit of a JSON body. The largest body that clients send is a picture of two megabytes. */
const longestBody = 16 * 1024 * 1024;

/** Returns the URL of a request. A path that begins with two slashes isn't mistaken for another host. */
export function addressOf({ url }: IncomingMessage) {
  try {
    return new URL(`http://localhost${url}`);
  } catch {
    throw new HttpError(400, 'INVALID_ADDRESS', 'The URL is not valid');
  }
}

/** Reads a request. Removes the API's base path from its path. */
export async function readRequest(request: IncomingMessage, response?: ServerResponse) {
  // Refuse other hosts: a site could let its own domain point to this machine, and read the user's data (DNS
  // rebinding).
  if (!ownHosts.test(request.headers.host ?? '')) {
    throw new HttpError(403, 'FOREIGN_HOST', 'The service answers on this machine only');
  }
  const { pathname, searchParams } = addressOf(request);
  const inApi = pathname.startsWith(`${apiBase}/`);
  // Files for the object store may be JSON, too, but are stored as they are.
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
  // Keep the connection open if the body is refused, so that the client gets the error response.
  for await (const part of request.iterator({ destroyOnReturn: false }) as AsyncIterable<Buffer>) {
    length += part.length;
    if (length > longestBody) throw new HttpError(413, 'BODY_TOO_LARGE', 'The body is too long');
    parts.push(part);
  }
  return Buffer.concat(parts).toString();
}

function asMembers(text: string) {
  try {
    // "null" and "7" are valid JSON, but have no fields. The spread turns them into an empty object.
    return { ...(JSON.parse(text || '{}') as Record<string, unknown>) };
  } catch {
    throw new HttpError(400, 'INVALID_BODY', 'The body is not JSON');
  }
}
