import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { isPicture } from '#base/isPicture.ts';
import { ObjectStoreHttpError } from './httpError.ts';
import type { ObjectAddresses } from './objectAddresses.ts';
import type { ObjectStore } from './objectStore.ts';
import { addressOf } from './readRequest.ts';
import { decode } from './routeMatcher.ts';
import { sendFile } from './sendFile.ts';
import { bodyOf, readUploadForm, skipRest } from './uploadForm.ts';

interface Access {
  objects: ObjectStore;
  addresses: ObjectAddresses;
}

/** The type of playlists, in which players find the pieces of a stream. */
export const playlistType = 'application/vnd.apple.mpegurl';

/** Answers a request below `/objects/`, with which a client uploads or reads an object. */
export async function answerObjectRequest(
  access: Access,
  request: IncomingMessage,
  response: ServerResponse,
) {
  response.setHeader('Access-Control-Allow-Origin', '*');
  response.setHeader('Access-Control-Expose-Headers', 'ETag, Content-Range, x-oss-request-id');
  response.setHeader('x-oss-request-id', response.getHeader('X-Trace-Id')!);
  try {
    const url = addressOf(request);
    const key = decode(url.pathname.slice('/objects/'.length));
    if (request.method === 'OPTIONS') {
      response.setHeader('Access-Control-Allow-Methods', 'GET, HEAD, POST, PUT');
      response.setHeader('Access-Control-Allow-Headers', '*');
      response.writeHead(204).end();
    } else if (request.method === 'POST') {
      await storeForm(access, request);
      response.writeHead(204).end();
    } else if (request.method === 'PUT') {
      access.addresses.check('PUT', key, url.searchParams);
      await storeBody(access, key, request, url.searchParams.get('Grant') ?? '');
      response.end();
    } else {
      expectReadable(access, key, url.searchParams);
      await sendObject(access, key, url.searchParams.get('filename') ?? '', request, response);
    }
  } catch (failure) {
    if (!(failure instanceof ObjectStoreHttpError)) throw failure;
    // Clients read an error response only after they have sent the whole body, so read the rest of it.
    void skipRest(request);
    response.writeHead(failure.status, { 'Content-Type': 'application/xml' });
    response.end(`<Error><Code>${failure.code}</Code></Error>`);
  }
}

async function storeForm({ objects, addresses }: Access, request: IncomingMessage) {
  const { fields, file } = await readUploadForm(request);
  const { key, contentType, size, sha256, grant } = addresses.policyOf(fields);
  const mayReplace = Boolean(sha256);
  if (!mayReplace) objects.expectFree(key);
  await objects.put(key, contentType, file(size), { mayReplace, sha256, grant });
}

async function storeBody(
  { objects }: Access,
  key: string,
  request: IncomingMessage,
  grant: string,
) {
  const { 'content-md5': expected, 'content-type': type = '' } = request.headers;
  async function* checkedBody() {
    const digest = createHash('md5');
    for await (const bytes of bodyOf(request)) {
      digest.update(bytes);
      yield bytes;
    }
    if (expected !== undefined && digest.digest('base64') !== expected)
      throw new ObjectStoreHttpError(400, 'BadDigest');
  }
  await objects.put(key, type, checkedBody(), { grant });
}

/**
 * Throws if the object may not be read. Players don't add a signature to the addresses in a playlist, so the name of its
 * folder contains the grant.
 */
function expectReadable({ objects, addresses }: Access, key: string, query: URLSearchParams) {
  const [folder, grant] = key.split('/');
  if (folder === 'public') return;
  if (folder !== 'granted') addresses.check('GET', key, query);
  else if (objects.find(key)) objects.grants.expect(grant!);
}

async function sendObject(
  { objects }: Access,
  key: string,
  filename: string,
  request: IncomingMessage,
  response: ServerResponse,
) {
  const stored = objects.find(key);
  if (!stored) throw new ObjectStoreHttpError(404, 'NoSuchKey');
  const { file, size, contentType } = stored;
  response.setHeader('ETag', `"${file}"`);
  // An uploaded page must not run on the client's own origin, where it could act as the signed-in user.
  response.setHeader('Content-Security-Policy', "sandbox; default-src 'none'");
  const use = isPicture(contentType) ? 'inline' : 'attachment';
  response.setHeader('Content-Disposition', `${use}; filename*=UTF-8''${inHeader(filename)}`);
  response.setHeader('X-Content-Type-Options', 'nosniff');
  response.setHeader('Content-Type', safeType(contentType));
  const path = objects.pathOf(key);
  // The playlist of a live video changes regularly. Send all of it, because a range may refer to an earlier version.
  if (contentType === playlistType)
    response.setHeader('Cache-Control', 'no-store').end(readFileSync(path));
  else await sendFile(path, size, request, response);
}

/** Encodes a filename for a header. Headers allow fewer characters than URLs. */
const inHeader = (filename: string) =>
  encodeURIComponent(filename).replaceAll(
    /['()*]/g,
    (sign) => `%${sign.charCodeAt(0).toString(16)}`,
  );

/**
 * Returns the content type for a response. An uploaded script must not run on the client's own origin, so it gets a
 * neutral type.
 */
const safeType = (contentType: string) =>
  /^[\w.+-]+\/[\w.+-]+(;[ -~]*)?$/.test(contentType) && !/script/i.test(contentType)
    ? contentType
    : 'application/octet-stream';
