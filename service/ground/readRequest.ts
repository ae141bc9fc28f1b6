import type { IncomingMessage } from 'node:http';
import { text } from 'node:stream/consumers';
import type { Asked } from './calls.ts';
import { Refusal } from './refusal.ts';

const apiBase = '/api/v1';
const ownHosts = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;

/** Reads a request; an address below the API's base path loses that path. */
export async function readRequest(request: IncomingMessage) {
  // A foreign site that lets its own name lead here must not read what is kept here.
  if (!ownHosts.test(request.headers.host ?? '')) {
    throw new Refusal(403, 'FOREIGN_HOST', 'The service answers on this machine only');
  }
  const { pathname, searchParams } = new URL(request.url!, 'http://localhost');
  const inApi = pathname.startsWith(`${apiBase}/`);
  // What is written into the object store may be JSON too, and stays as it is.
  const json =
    !pathname.startsWith('/objects/') && request.headers['content-type']?.includes('json');
  const asked: Asked = {
    method: request.method!,
    path: inApi ? pathname.slice(apiBase.length) : pathname,
    headers: request.headers,
    query: searchParams,
    body: json ? await readJson(request) : {},
    params: {},
    uid: 0,
  };
  return { asked, inApi };
}

async function readJson(request: IncomingMessage) {
  try {
    const body = JSON.parse((await text(request)) || '{}') as Record<string, unknown>;
    // "null" and "7" are JSON too, but have no members.
    return { ...body };
  } catch {
    throw new Refusal(400, 'INVALID_BODY', 'The body is not JSON');
  }
}
