import { timestampFromDate, timestampFromMs } from '@bufbuild/protobuf/wkt';
import { createHash, randomBytes } from 'node:crypto';
import {
  appendFileSync,
  createReadStream,
  createWriteStream,
  existsSync,
  mkdirSync,
  readdirSync,
  renameSync,
  rmSync,
  truncateSync,
} from 'node:fs';
import { readFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { sendFile } from './sendFile.ts';
import { yieldRegularly } from './patience.ts';
import { addressOf } from './readRequest.ts';
import { ObjectStoreHttpError } from './httpError.ts';
import { decode } from './routeMatcher.ts';
import type { State } from './state.ts';
import { bodyOf, readUploadForm } from './uploadForm.ts';

const addressSeconds = 60 * 60;
/** The year 9999. */
const forGood = 253_402_300_799;
const accessKey = 'local';

interface StoredObject {
  file: string;
  contentType: string;
  size: number;
  sha256: string;
  /** Of an object that grows. */
  pieces?: number;
}

const alreadyThere = () => new ObjectStoreHttpError(409, 'FileAlreadyExists');

/** Of the lists in which players find the pieces of a stream. */
export const playlistType = 'application/vnd.apple.mpegurl';

/** Of a file that still arrives. */
const ending = '.part';

/** "O'Hara (1).txt" as the value of a header, which has room for fewer signs than an address. */
const inHeader = (filename: string) =>
  encodeURIComponent(filename).replaceAll(
    /['()*]/g,
    (sign) => `%${sign.charCodeAt(0).toString(16)}`,
  );

/** A script that somebody has stored must not run on the client's own origin. */
const typeOf = ({ contentType }: StoredObject) =>
  /^[\w.+-]+\/[\w.+-]+(;[ -~]*)?$/.test(contentType) && !/script/i.test(contentType)
    ? contentType
    : 'application/octet-stream';

const folderOf = (key: string) => key.replace(/[^/]*$/, '');

const placeOf = (host: string, key: string) =>
  `http://${host}/objects/${key.split('/').map(encodeURIComponent).join('/')}`;

/** Files that are written through a signed form and read, whole or in ranges, at signed addresses. */
export class ObjectStore {
  readonly #folder: string;
  readonly #objects;

  constructor(private readonly state: State) {
    this.#folder = join(state.folder, 'objects');
    this.#objects = state.table<StoredObject>('objects');
    mkdirSync(this.#folder, { recursive: true });
    for (const file of readdirSync(this.#folder)) if (file.endsWith(ending)) this.#remove(file);
  }

  /** Nothing for one whose file is gone: a kill may have come before that was noted. */
  find(key: string) {
    const stored = this.#objects.get(key);
    return stored && existsSync(join(this.#folder, stored.file)) ? stored : undefined;
  }

  put(key: string, contentType: string, bytes: Uint8Array | AsyncIterable<Uint8Array>) {
    return this.#write(key, contentType, bytes instanceof Uint8Array ? [bytes] : bytes);
  }

  /** Puts other objects one behind the other into a new one. */
  join(keys: string[], key: string, contentType: string) {
    return this.#write(key, contentType, this.#contentsOf(keys));
  }

  /** Adds the next piece to an object that grows. One that comes again changes nothing. */
  append(key: string, contentType: string, piece: number, bytes: Uint8Array) {
    const first = { file: randomBytes(16).toString('hex'), size: 0, sha256: '', pieces: 0 };
    const { file, size, sha256, pieces = 0 } = this.find(key) ?? first;
    if (piece <= pieces) return;
    this.#expectOwner(key);
    const path = join(this.#folder, file);
    // What a failure left behind the last whole piece goes.
    if (size > 0) truncateSync(path, size);
    appendFileSync(path, bytes);
    const grown = { file, contentType, sha256, size: size + bytes.length, pieces: piece };
    this.#objects.put(key, grown);
  }

  /** Where its file lies, for who wants to read only some of it. */
  pathOf(key: string) {
    return join(this.#folder, this.find(key)!.file);
  }

  /** The whole object, without what a kill left behind the last whole piece. */
  async read(key: string) {
    const { file, size } = this.find(key)!;
    return (await readFile(join(this.#folder, file))).subarray(0, size);
  }

  async *#contentsOf(keys: string[]) {
    for (const key of keys) yield* createReadStream(join(this.#folder, this.find(key)!.file));
  }

  /** Puts the object when all of it has arrived, in place of an earlier one if it may. */
  async #write(
    key: string,
    contentType: string,
    content: Iterable<Uint8Array> | AsyncIterable<Uint8Array>,
    { mayReplace = true, sha256 = '' } = {},
  ) {
    const file = randomBytes(16).toString('hex');
    const arriving = join(this.#folder, file + ending);
    const hash = createHash('sha256');
    let size = 0;
    let digest = '';
    async function* measured() {
      for await (const bytes of content) {
        hash.update(bytes);
        size += bytes.length;
        yield bytes;
      }
    }
    try {
      await pipeline(measured, createWriteStream(arriving));
      digest = hash.digest('hex');
      if (sha256 && sha256 !== digest) throw new ObjectStoreHttpError(400, 'BadDigest');
      // Of several that arrive at once, the first to be whole is taken.
      if (!mayReplace && this.find(key)) throw alreadyThere();
      this.#expectOwner(key);
      renameSync(arriving, join(this.#folder, file));
    } catch (failure) {
      rmSync(arriving, { force: true });
      throw failure;
    }
    const earlier = this.find(key);
    const stored = { file, contentType, size, sha256: digest };
    this.#objects.put(key, stored);
    if (earlier) this.#remove(earlier.file);
    return stored;
  }

  /** The file goes first: on a full disk there is no room to note anything before. */
  delete(key: string) {
    const stored = this.#objects.get(key);
    if (!stored) return;
    this.#remove(stored.file);
    this.#objects.delete(key);
  }

  #remove(file: string) {
    rmSync(join(this.#folder, file), { force: true });
  }

  /** The keys and sizes of what is stored below a folder, such as "7/exports/". */
  list(folder: string) {
    return this.#objects.under(folder).map(([key, { size }]) => ({ key, size }));
  }

  deleteFolder(folder: string) {
    for (const { key } of this.list(folder)) this.delete(key);
  }

  /** The same for a folder that may hold thousands, while others have their turns. */
  async forget(folder: string) {
    const nextTurn = yieldRegularly();
    const keys = this.#objects.idsUnder(folder);
    for (const key of keys) {
      const stored = this.#objects.get(key);
      if (stored) this.#remove(stored.file);
      await nextTurn();
    }
    await this.#objects.deleteAll(keys);
  }

  /** An upload may outlast the account for which it began. */
  #expectOwner(key: string) {
    const [, uid] = /^(?:public\/)?(\d+)\//.exec(key) ?? [];
    if (uid && !this.state.table('accounts').get(uid))
      throw new ObjectStoreHttpError(403, 'AccessDenied');
  }

  /** Where the object can be read for an hour. Who opens the address saves a file of that name. */
  addressOfFile(host: string, key: string, filename: string) {
    const { url, expiresAt } = this.address(host, key);
    return { url: `${url}&${new URLSearchParams({ filename }).toString()}`, expiresAt };
  }

  /** Where whoever is shown the address can read the object for good: a picture that many pages show. */
  lastingAddress(key: string) {
    const Signature = this.#sign('GET', key, forGood, '');
    return `/objects/${key}?${new URLSearchParams({ Expires: String(forGood), Signature }).toString()}`;
  }

  /** Whether addresses still hold that were given out under a grant: for each first word, what tells it by the others. */
  readonly grants = new Map<string, (about: string) => boolean>();

  #isGranted(grant: string) {
    const [kind, ...about] = grant.split(' ');
    return this.grants.get(kind!)?.(about.join(' ')) ?? false;
  }

  /** Where the object can be read, or written, for an hour, unless the grant ends before. */
  address(host: string, key: string, method: 'GET' | 'PUT' = 'GET', grant = '') {
    const expires = Math.floor(Date.now() / 1000) + addressSeconds;
    const query = new URLSearchParams({
      Expires: String(expires),
      Signature: this.#sign(method, key, expires, grant),
      ...(grant && { Grant: grant }),
    });
    return {
      url: `${placeOf(host, key)}?${query}`,
      expiresAt: timestampFromMs(expires * 1000),
    };
  }

  /** Where the object can be written for a day under the grant, and under other names whatever belongs beside it. */
  addressInFolder(host: string, key: string, grant: string) {
    const expires = Math.floor(Date.now() / 1000) + 24 * addressSeconds;
    const Signature = this.#sign('PUT', folderOf(key), expires, grant);
    const query = new URLSearchParams({ Expires: String(expires), Signature, Grant: grant });
    return `${placeOf(host, key)}?${query}`;
  }

  /**
   * The form with which a client writes the object, once. An object that is named after its digest takes only what has
   * it, and takes it as often as it comes.
   */
  form(host: string, key: string, contentType: string, size: number, sha256 = '') {
    const expiresAt = new Date(Date.now() + addressSeconds * 1000);
    const conditions = { key, contentType, size, sha256, expiresAt };
    const policy = Buffer.from(JSON.stringify(conditions)).toString('base64');
    return {
      uploadUrl: `http://${host}/objects/`,
      method: 'POST',
      formFields: {
        key,
        policy,
        OSSAccessKeyId: accessKey,
        Signature: this.state.sign('upload form', policy),
        'x-oss-forbid-overwrite': String(!sha256),
        'Content-Type': contentType,
      },
      expiresAt: timestampFromDate(expiresAt),
    };
  }

  async answer(request: IncomingMessage, response: ServerResponse) {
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
        await this.#takeForm(request);
        response.writeHead(204).end();
      } else if (request.method === 'PUT') {
        this.#check('PUT', key, url.searchParams);
        await this.#takeBody(key, request);
        response.end();
      } else {
        if (!key.startsWith('public/')) this.#check('GET', key, url.searchParams);
        const filename = url.searchParams.get('filename') ?? '';
        await this.#give(key, filename, request, response);
      }
    } catch (failure) {
      if (!(failure instanceof ObjectStoreHttpError)) throw failure;
      // Only who was heard out listens.
      request.resume();
      response.writeHead(failure.status, { 'Content-Type': 'application/xml' });
      response.end(`<Error><Code>${failure.code}</Code></Error>`);
    }
  }

  #sign = (...address: [method: string, key: string, expires: number, grant: string]) =>
    this.state.sign('object address', JSON.stringify(address));

  #check(method: string, key: string, query: URLSearchParams) {
    const expires = Number(query.get('Expires'));
    const grant = query.get('Grant') ?? '';
    const signatures = [key, folderOf(key)].map((signed) =>
      this.#sign(method, signed, expires, grant),
    );
    if (!signatures.includes(query.get('Signature') ?? ''))
      throw new ObjectStoreHttpError(403, 'SignatureDoesNotMatch');
    const isGranted = grant === '' || this.#isGranted(grant);
    if (expires * 1000 < Date.now() || !isGranted)
      throw new ObjectStoreHttpError(403, 'AccessDenied');
  }

  async #takeBody(key: string, request: IncomingMessage) {
    const { 'content-md5': expected, 'content-type': type = '' } = request.headers;
    async function* checked() {
      const digest = createHash('md5');
      for await (const bytes of bodyOf(request)) {
        digest.update(bytes);
        yield bytes;
      }
      const isAsTold = expected === undefined || digest.digest('base64') === expected;
      if (!isAsTold) throw new ObjectStoreHttpError(400, 'BadDigest');
    }
    await this.#write(key, type, checked());
  }

  async #takeForm(request: IncomingMessage) {
    const { fields, file } = await readUploadForm(request);
    const policy = fields.get('policy') ?? '';
    if (fields.get('Signature') !== this.state.sign('upload form', policy)) {
      throw new ObjectStoreHttpError(403, 'SignatureDoesNotMatch');
    }
    const allowed = JSON.parse(Buffer.from(policy, 'base64').toString()) as {
      key: string;
      contentType: string;
      size: number;
      sha256?: string;
      expiresAt: string;
    };
    if (new Date(allowed.expiresAt) < new Date())
      throw new ObjectStoreHttpError(403, 'AccessDenied');
    const { key, contentType, size, sha256 } = allowed;
    if (!sha256 && this.find(key)) throw alreadyThere();
    await this.#write(key, contentType, file(size), { mayReplace: Boolean(sha256), sha256 });
  }

  async #give(key: string, filename: string, request: IncomingMessage, response: ServerResponse) {
    const stored = this.find(key);
    if (!stored) throw new ObjectStoreHttpError(404, 'NoSuchKey');
    const { file, size } = stored;
    response.setHeader('ETag', `"${file}"`);
    // A page that somebody has stored must not open on the client's own origin, where people sign in.
    response.setHeader('Content-Security-Policy', "sandbox; default-src 'none'");
    response.setHeader('Content-Disposition', `attachment; filename*=UTF-8''${inHeader(filename)}`);
    response.setHeader('X-Content-Type-Options', 'nosniff');
    response.setHeader('Content-Type', typeOf(stored));
    const isChanging = stored.contentType === playlistType;
    if (isChanging) response.setHeader('Cache-Control', 'no-store');
    const given = { path: join(this.#folder, file), size, isChanging };
    if (!(await sendFile(given, request, response)))
      throw new ObjectStoreHttpError(416, 'InvalidRange');
  }
}
