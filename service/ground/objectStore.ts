/*
 * Keeps objects as files below one folder, with a table of the state that maps each key to its
 * file, type, size and hash. Callers store bytes directly or hand a client a signed address or
 * form; the client's request then comes back through answer(), which checks the signature before
 * it reads or writes. Both ways of writing end in the same private method, which fills a new file
 * before the record points to it. Signatures are computed anew from the request and compared, so
 * no list of issued addresses is kept.
 */
import { createHash, randomBytes } from 'node:crypto';
import { createReadStream, mkdirSync, rmSync } from 'node:fs';
import { appendFile, readFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { pipeline } from 'node:stream/promises';
import type { State } from './state.ts';

const addressSeconds = 60 * 60;
const accessKey = 'local';

interface StoredObject {
  /**
   * A random name inside the folder, never derived from the key, so slashes in a key create no
   * folders on disk.
   */
  file: string;
  contentType: string;
  size: number;
  sha256: string;
}

/** Why the store refuses, in the form in which object stores say it. */
class Refused extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
  ) {
    super(code);
  }
}

/** Files that are written through a signed form and read, whole or in ranges, at signed addresses. */
export class ObjectStore {
  readonly #folder: string;
  readonly #objects;

  constructor(private readonly state: State) {
    this.#folder = join(state.folder, 'objects');
    this.#objects = state.table<StoredObject>('objects');
    mkdirSync(this.#folder, { recursive: true });
  }

  find(key: string) {
    return this.#objects.get(key);
  }

  put(key: string, contentType: string, bytes: Uint8Array) {
    return this.#write(key, contentType, [bytes]);
  }

  /** Puts other objects one behind the other into a new one. */
  join(keys: string[], key: string, contentType: string) {
    return this.#write(key, contentType, this.#contentsOf(keys));
  }

  *#contentsOf(keys: string[]) {
    // Hands over a promise and goes on only when the next part is wanted, so the files are read
    // one at a time and in order. Each key must exist.
    for (const key of keys) yield readFile(join(this.#folder, this.find(key)!.file));
  }

  async #write(
    key: string,
    contentType: string,
    parts: Iterable<Uint8Array | Promise<Uint8Array>>,
  ) {
    // Each write gets a file of its own, so an earlier object under the same key stays readable
    // until the new one is complete.
    const file = randomBytes(16).toString('hex');
    const hash = createHash('sha256');
    let size = 0;
    for (const part of parts) {
      const bytes = await part;
      await appendFile(join(this.#folder, file), bytes);
      hash.update(bytes);
      size += bytes.length;
    }
    // Looked up after the last wait, so the file removed below belongs to the record that is
    // replaced here, even if another write finished meanwhile. The record changes first: the other
    // way round, it would for a moment name a file that is gone.
    const earlier = this.find(key);
    const stored = { file, contentType, size, sha256: hash.digest('hex') };
    this.#objects.put(key, stored);
    this.#remove(earlier);
    return stored;
  }

  delete(key: string) {
    const stored = this.find(key);
    this.#objects.delete(key);
    this.#remove(stored);
  }

  #remove(stored?: StoredObject) {
    if (stored) rmSync(join(this.#folder, stored.file), { force: true });
  }

  /** The keys and sizes of what is stored below a folder, such as "7/exports/". */
  list(folder: string) {
    // A plain comparison of beginnings, so the closing slash matters: "7" would also find "70/a".
    return this.#objects
      .entries()
      .flatMap(([key, { size }]) => (key.startsWith(folder) ? { key, size } : []));
  }

  deleteFolder(folder: string) {
    for (const { key } of this.list(folder)) this.delete(key);
  }

  /** Where the object can be read, or written, for an hour. */
  address(host: string, key: string, method: 'GET' | 'PUT' = 'GET') {
    const expires = Math.floor(Date.now() / 1000) + addressSeconds;
    // The signature covers method, key and expiry together, in the very text that #check() builds
    // again; changing one format without the other invalidates every address.
    const signature = this.state.sign(`${method} ${key} ${expires}`);
    // Each segment is encoded by itself, so the slashes stay; answer() decodes the path before the
    // signature is checked against the plain key.
    const path = key.split('/').map(encodeURIComponent).join('/');
    return {
      url: `http://${host}/objects/${path}?Expires=${expires}&Signature=${signature}`,
      expiresAt: new Date(expires * 1000),
    };
  }

  /** The form with which a client writes the object, once. */
  form(host: string, key: string, contentType: string, size: number) {
    const expiresAt = new Date(Date.now() + addressSeconds * 1000);
    const conditions = { key, contentType, size, expiresAt };
    // The signature is made over this base64 text, not the JSON, so the client has to send it back
    // unchanged.
    const policy = Buffer.from(JSON.stringify(conditions)).toString('base64');
    return {
      uploadUrl: `http://${host}/objects/`,
      method: 'POST',
      formFields: {
        key,
        policy,
        OSSAccessKeyId: accessKey,
        Signature: this.state.sign(policy),
        'x-oss-forbid-overwrite': 'true',
        'Content-Type': contentType,
      },
      expiresAt,
    };
  }

  async answer(request: IncomingMessage, response: ServerResponse) {
    response.setHeader('Access-Control-Allow-Origin', '*');
    response.setHeader('Access-Control-Expose-Headers', 'ETag, Content-Range, x-oss-request-id');
    // The caller must have set X-Trace-Id on the response before, since a header cannot be set to
    // undefined.
    response.setHeader('x-oss-request-id', response.getHeader('X-Trace-Id')!);
    try {
      const url = new URL(request.url!, 'http://localhost');
      const key = decodeURIComponent(url.pathname.slice('/objects/'.length));
      if (request.method === 'OPTIONS') {
        response.setHeader('Access-Control-Allow-Methods', 'GET, HEAD, POST, PUT');
        response.setHeader('Access-Control-Allow-Headers', '*');
        response.writeHead(204).end();
      } else if (request.method === 'POST') {
        await this.#takeForm(request);
        response.writeHead(204).end();
      } else if (request.method === 'PUT') {
        this.#check('PUT', key, url.searchParams);
        await this.#takeBody(key, request);
        response.end();
      } else {
        // HEAD comes here too and passes with an address signed for GET. Keys below "public/" are
        // read without a signature.
        if (!key.startsWith('public/')) this.#check('GET', key, url.searchParams);
        await this.#give(key, request, response);
      }
    } catch (failure) {
      // Refusals become the XML that clients of object stores expect; every other failure goes on
      // to the caller.
      if (!(failure instanceof Refused)) throw failure;
      response.writeHead(failure.status, { 'Content-Type': 'application/xml' });
      response.end(`<Error><Code>${failure.code}</Code></Error>`);
    }
  }

  #check(method: string, key: string, query: URLSearchParams) {
    // A missing expiry counts as 0, and the signature is compared for that number.
    const expires = Number(query.get('Expires'));
    const signature = this.state.sign(`${method} ${key} ${expires}`);
    if (query.get('Signature') !== signature) throw new Refused(403, 'SignatureDoesNotMatch');
    if (expires * 1000 < Date.now()) throw new Refused(403, 'AccessDenied');
  }

  async #takeBody(key: string, request: IncomingMessage) {
    const bytes = await buffer(request).catch(() => {
      throw new Refused(400, 'IncompleteBody');
    });
    const digest = createHash('md5').update(bytes).digest('base64');
    const { 'content-md5': expected, 'content-type': type = '' } = request.headers;
    // The header is required: without it, expected is undefined and never equals the digest.
    if (expected !== digest) throw new Refused(400, 'BadDigest');
    await this.put(key, type, bytes);
  }

  async #takeForm(request: IncomingMessage) {
    const headers = { 'Content-Type': request.headers['content-type'] ?? '' };
    const body = new Response(Readable.toWeb(request) as ReadableStream, { headers });
    // An upload that was broken off is no news either.
    const form = await body.formData().catch(() => {
      throw new Refused(400, 'MalformedPOSTRequest');
    });
    const policy = String(form.get('policy'));
    if (form.get('Signature') !== this.state.sign(policy)) {
      throw new Refused(403, 'SignatureDoesNotMatch');
    }
    // Parsed only after the signature fits. Key and content type are taken from here, so the
    // form's own fields of those names have no effect.
    const allowed = JSON.parse(Buffer.from(policy, 'base64').toString()) as {
      key: string;
      contentType: string;
      size: number;
      expiresAt: string;
    };
    const file = form.get('file');
    if (new Date(allowed.expiresAt) < new Date()) throw new Refused(403, 'AccessDenied');
    if (this.find(allowed.key)) throw new Refused(409, 'FileAlreadyExists');
    if (!(file instanceof Blob) || file.size !== allowed.size)
      throw new Refused(400, 'InvalidPolicy');
    await this.put(allowed.key, allowed.contentType, new Uint8Array(await file.arrayBuffer()));
  }

  async #give(key: string, request: IncomingMessage, response: ServerResponse) {
    const stored = this.find(key);
    if (!stored) throw new Refused(404, 'NoSuchKey');
    const { contentType, file, size } = stored;
    const range = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '');
    const [, from, to] = range ?? [];
    // "bytes=-500" asks for the last 500 bytes.
    const start = from ? Number(from) : to ? Math.max(0, size - Number(to)) : 0;
    // The end is inclusive and is cut to the object: for 1000 bytes, "bytes=900-2000" gives 900 to
    // 999, a length of 100, and "bytes=500-" runs to 999.
    const end = from && to ? Math.min(Number(to), size - 1) : size - 1;
    // Also met by "bytes=-0" and by any range of an empty object, whose end is -1. The header set
    // here stays on the response that answer() writes for the refusal.
    if (range && start > end) {
      response.setHeader('Content-Range', `bytes */${size}`);
      throw new Refused(416, 'InvalidRange');
    }
    // The file name is new with each write, so the tag changes even when the same bytes are stored
    // again.
    response.setHeader('Accept-Ranges', 'bytes').setHeader('ETag', `"${file}"`);
    // Whoever stored a page or a drawing must not run code on the client's own origin.
    response.setHeader('Content-Security-Policy', "script-src 'none'");
    response.setHeader('Content-Type', contentType).setHeader('Content-Length', end - start + 1);
    if (range) response.setHeader('Content-Range', `bytes ${start}-${end}/${size}`);
    response.writeHead(range ? 206 : 200);
    // An empty object has the end -1, which a read stream does not accept.
    if (request.method === 'HEAD' || size === 0) response.end();
    // A player that jumps breaks off what it was reading.
    else
      await pipeline(createReadStream(join(this.#folder, file), { start, end }), response).catch(
        () => undefined,
      );
  }
}
