import { timestampFromDate, timestampFromMs } from '@bufbuild/protobuf/wkt';
import { createHash, randomBytes } from 'node:crypto';
import {
  createReadStream,
  existsSync,
  mkdirSync,
  readdirSync,
  renameSync,
  rm,
  rmSync,
  statSync,
  truncateSync,
  writeFileSync,
} from 'node:fs';
import { open } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import { isPicture } from '#base/isPicture.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { flushFolder, flushLargeFile } from './flush.ts';
import { sendFile } from './sendFile.ts';
import { yieldRegularly } from './patience.ts';
import { addressOf } from './readRequest.ts';
import { ObjectStoreHttpError } from './httpError.ts';
import { decode } from './routeMatcher.ts';
import type { State } from './state.ts';
import { bodyOf, readUploadForm, skipRest } from './uploadForm.ts';

const addressSeconds = 60 * 60;
/** The year 9999, in seconds since the epoch. */
const forGood = 253_402_300_799;
const accessKey = 'local';

interface StoredObject {
  file: string;
  contentType: string;
  size: number;
  sha256: string;
  /** The number of pieces that were appended. Undefined if the object was written as a whole. */
  pieces?: number;
}

type Content = Uint8Array | AsyncIterable<Uint8Array>;

/**
 * Long files are written to the disk in steps of this size. Otherwise, a small write would have to wait until all of a
 * long file is on the disk.
 */
const flushedAtOnce = 8 * 1024 * 1024;

async function write(content: Content, path: string) {
  const file = await open(path, 'w');
  try {
    let waiting = 0;
    for await (const bytes of content instanceof Uint8Array ? [content] : content) {
      await file.appendFile(bytes);
      waiting += bytes.length;
      if (waiting < flushedAtOnce) continue;
      await file.datasync();
      waiting = 0;
    }
  } finally {
    await file.close();
  }
}

async function digestOf(path: string) {
  const hash = createHash('sha256');
  for await (const bytes of createReadStream(path)) hash.update(bytes as Buffer);
  return hash.digest('hex');
}

const noPieces = { size: 0, sha256: '', pieces: 0 };

const alreadyThere = () => new ObjectStoreHttpError(409, 'FileAlreadyExists');

/** The type of playlists, in which players find the pieces of a stream. */
export const playlistType = 'application/vnd.apple.mpegurl';

/** The ending of files that are being written or deleted. */
const ending = '.part';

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
const typeOf = ({ contentType }: StoredObject) =>
  /^[\w.+-]+\/[\w.+-]+(;[ -~]*)?$/.test(contentType) && !/script/i.test(contentType)
    ? contentType
    : 'application/octet-stream';

const folderOf = (key: string) => key.replace(/[^/]*$/, '');

const placeOf = (host: string, key: string) =>
  `http://${host}/objects/${key.split('/').map(encodeURIComponent).join('/')}`;

/** Stores files. Clients upload them with signed forms, and read them at signed addresses. */
export class ObjectStore {
  readonly #folder: string;
  readonly #objects;

  constructor(private readonly state: State) {
    this.#folder = join(state.folder, 'objects');
    this.#objects = state.table<StoredObject>('objects');
    mkdirSync(this.#folder, { recursive: true });
    for (const arriving of readdirSync(this.#folder).filter((file) => file.endsWith(ending))) {
      const file = arriving.slice(0, -ending.length);
      if (this.#objects.with('file', file).length > 0) this.#moveIntoPlace(file);
      else rmSync(join(this.#folder, arriving), { force: true });
    }
  }

  /**
   * Gives a file its final name, after its record was stored. If the service is killed in between, the next start does
   * this.
   */
  #moveIntoPlace(file: string) {
    renameSync(join(this.#folder, file + ending), join(this.#folder, file));
  }

  /**
   * Returns the record of an object. Returns undefined if its file is missing or incomplete, for example because the
   * service was killed.
   */
  find(key: string) {
    const stored = this.#objects.get(key);
    if (!stored) return undefined;
    const file = statSync(join(this.#folder, stored.file), { throwIfNoEntry: false });
    return file && file.size >= stored.size ? stored : undefined;
  }

  put(key: string, contentType: string, content: Content, conditions?: { grant: string }) {
    return this.make(key, contentType, (path) => write(content, path), conditions);
  }

  /** Joins several objects to a new one. */
  join(keys: string[], key: string, contentType: string) {
    return this.put(key, contentType, this.#contentsOf(keys));
  }

  /** Appends a piece to an object. Ignores a piece that was already appended. */
  append(key: string, contentType: string, piece: number, bytes: Uint8Array) {
    // The name depends only on the key, so that a repeated attempt overwrites the file of a failed one.
    const name = createHash('sha256').update(key).digest('hex');
    const { file, size, sha256, pieces = 0 } = this.find(key) ?? { ...noPieces, file: name };
    if (piece <= pieces) return;
    this.#expectOwner(key);
    const path = join(this.#folder, file);
    // Remove what a failed attempt has left after the last complete piece.
    if (size > 0) truncateSync(path, size);
    writeFileSync(path, bytes, { flag: size > 0 ? 'a' : 'w', flush: true });
    if (size === 0) flushFolder(this.#folder);
    const grown = { file, contentType, sha256, size: size + bytes.length, pieces: piece };
    this.#objects.put(key, grown);
  }

  /** Returns the path of an object's file, for callers that read only parts of it. */
  pathOf(key: string) {
    return join(this.#folder, this.find(key)!.file);
  }

  /** Returns the first bytes of an object, which show its format. */
  async readBeginning(key: string) {
    for await (const bytes of this.stream(key)) return Buffer.from(bytes);
    return Buffer.alloc(0);
  }

  async *#contentsOf(keys: string[]) {
    for (const key of keys) yield* this.stream(key);
  }

  /**
   * Returns the content of an object as a stream, because a long recording would fill the memory. Bytes of an
   * interrupted write are left out.
   */
  stream(key: string): AsyncIterable<Uint8Array> {
    const { file, size } = this.find(key)!;
    const path = join(this.#folder, file);
    return size > 0 ? createReadStream(path, { end: size - 1 }) : createReadStream(path);
  }

  /**
   * Creates an object from the file that `work` writes to the given path. Replaces an existing object, unless
   * `mayReplace` is false.
   */
  async make(
    key: string,
    contentType: string,
    work: (path: string) => Promise<unknown>,
    { mayReplace = true, sha256 = '', grant = '' } = {},
  ) {
    const file = randomBytes(16).toString('hex');
    const arriving = join(this.#folder, file + ending);
    try {
      await work(arriving);
      await flushLargeFile(arriving);
      flushFolder(this.#folder);
      const { size } = statSync(arriving);
      const stored = { file, contentType, size, sha256: await digestOf(arriving) };
      if (sha256 && sha256 !== stored.sha256) throw new ObjectStoreHttpError(400, 'BadDigest');
      const earlier = this.find(key);
      // If an object is uploaded several times at once, the first complete upload is kept.
      if (!mayReplace && earlier) throw alreadyThere();
      this.#expectOwner(key);
      this.#expectGrant(grant);
      this.#objects.put(key, stored);
      this.#moveIntoPlace(file);
      if (earlier) this.#remove(earlier.file);
      return stored;
    } catch (failure) {
      rmSync(arriving, { force: true });
      throw failure;
    }
  }

  /**
   * Creates an object whose content is always the same. If it is requested several times at once, the work runs only
   * once.
   */
  readonly makeOnce = singleFlight(
    (...fields: Parameters<ObjectStore['make']>) => this.make(...fields),
    (key) => key,
  );

  /** Deletes an object. Removes the file first, because a full disk has no space to change the record before. */
  delete(key: string) {
    const stored = this.#objects.get(key);
    if (!stored) return;
    this.#remove(stored.file);
    this.#objects.delete(key);
  }

  /**
   * Renames a file and then deletes it in the background. Deleting a long recording at once would block the service.
   */
  #remove(file: string) {
    const path = join(this.#folder, file);
    if (!existsSync(path)) return;
    renameSync(path, path + ending);
    rm(path + ending, { force: true }, () => undefined);
  }

  /** Returns the keys and sizes of the objects in a folder, such as "7/exports/". */
  list(folder: string) {
    return this.#objects.under(folder).map(([key, { size }]) => ({ key, size }));
  }

  deleteFolder(folder: string) {
    for (const { key } of this.list(folder)) this.delete(key);
  }

  /** Deletes a folder that may contain thousands of objects, without blocking the service. */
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

  /** Throws if the owner's account was deleted. This can happen during an upload. */
  #expectOwner(key: string) {
    const [, uid] = /^(?:public\/)?(\d+)\//.exec(key) ?? [];
    if (uid && !this.state.table('accounts').get(uid))
      throw new ObjectStoreHttpError(403, 'AccessDenied');
  }

  /** Returns an address at which the object can be read for an hour. Browsers save the file under the given name. */
  addressOfFile(host: string, key: string, filename: string, grant?: string) {
    const { url, expiresAt } = this.address(host, key, 'GET', grant);
    return { url: `${url}&${new URLSearchParams({ filename }).toString()}`, expiresAt };
  }

  /** Returns an address that never expires. Used for pictures that many pages show. */
  lastingAddress(key: string) {
    const Signature = this.#sign('GET', key, forGood, '');
    return `/objects/${key}?${new URLSearchParams({ Expires: String(forGood), Signature }).toString()}`;
  }

  /**
   * Functions that check grants, by the first word of the grant. A grant is a condition under which an address works:
   * "moment 7 12" means that user 7 still has the moment 12.
   */
  readonly grants = new Map<string, (about: string) => boolean>();

  /** Throws if the condition in `grant` is no longer true. This can happen during an upload. */
  #expectGrant(grant: string) {
    const [kind, ...subject] = grant.split(' ');
    const isGranted = grant === '' || this.grants.get(kind!)?.(subject.join(' '));
    if (!isGranted) throw new ObjectStoreHttpError(403, 'AccessDenied');
  }

  /**
   * Returns an address at which the object can be read or written for an hour, as long as the condition in `grant` is
   * true.
   */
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

  /**
   * Returns an address for uploads into the key's folder. It works for a day, while the condition in `grant` is true.
   * Clients replace the filename at the end of the address.
   */
  addressInFolder(host: string, key: string, grant: string) {
    const expires = Math.floor(Date.now() / 1000) + 24 * addressSeconds;
    const Signature = this.#sign('PUT', folderOf(key), expires, grant);
    const query = new URLSearchParams({ Expires: String(expires), Signature, Grant: grant });
    return `${placeOf(host, key)}?${query}`;
  }

  /**
   * Returns a form with which a client can upload the object once. A form with `sha256` accepts only the file with this
   * digest, but any number of times.
   */
  form(
    host: string,
    key: string,
    contentType: string,
    size: number,
    { sha256 = '', grant = '' } = {},
  ) {
    const expiresAt = new Date(Date.now() + addressSeconds * 1000);
    const conditions = { key, contentType, size, sha256, grant, expiresAt };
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
        await this.#takeBody(key, request, url.searchParams.get('Grant') ?? '');
        response.end();
      } else {
        this.#expectReadable(key, url.searchParams);
        const filename = url.searchParams.get('filename') ?? '';
        await this.#give(key, filename, request, response);
      }
    } catch (failure) {
      if (!(failure instanceof ObjectStoreHttpError)) throw failure;
      // Clients read an error response only after they have sent the whole body, so read the rest of it.
      void skipRest(request);
      response.writeHead(failure.status, { 'Content-Type': 'application/xml' });
      response.end(`<Error><Code>${failure.code}</Code></Error>`);
    }
  }

  #sign = (...address: [method: string, key: string, expires: number, grant: string]) =>
    this.state.sign('object address', JSON.stringify(address));

  /**
   * Throws if the object may not be read. Players don't add a signature to the addresses in a playlist, so the name of
   * its folder contains the grant.
   */
  #expectReadable(key: string, query: URLSearchParams) {
    const [folder, grant] = key.split('/');
    if (folder === 'granted') {
      if (this.find(key)) this.#expectGrant(grant!);
    } else if (folder !== 'public') {
      this.#check('GET', key, query);
    }
  }

  #check(method: string, key: string, query: URLSearchParams) {
    const expires = Number(query.get('Expires'));
    const grant = query.get('Grant') ?? '';
    const signatures = [key, folderOf(key)].map((signed) =>
      this.#sign(method, signed, expires, grant),
    );
    if (!signatures.includes(query.get('Signature') ?? ''))
      throw new ObjectStoreHttpError(403, 'SignatureDoesNotMatch');
    if (expires * 1000 < Date.now()) throw new ObjectStoreHttpError(403, 'AccessDenied');
    this.#expectGrant(grant);
  }

  async #takeBody(key: string, request: IncomingMessage, grant: string) {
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
    await this.make(key, type, (path) => write(checked(), path), { grant });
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
      grant?: string;
      expiresAt: string;
    };
    if (new Date(allowed.expiresAt) < new Date())
      throw new ObjectStoreHttpError(403, 'AccessDenied');
    const { key, contentType, size, sha256, grant } = allowed;
    if (!sha256 && this.find(key)) throw alreadyThere();
    const takesAny = { mayReplace: Boolean(sha256), sha256, grant };
    await this.make(key, contentType, (path) => write(file(size), path), takesAny);
  }

  async #give(key: string, filename: string, request: IncomingMessage, response: ServerResponse) {
    const stored = this.find(key);
    if (!stored) throw new ObjectStoreHttpError(404, 'NoSuchKey');
    const { file, size } = stored;
    response.setHeader('ETag', `"${file}"`);
    // An uploaded page must not run on the client's own origin, where it could act as the signed-in user.
    response.setHeader('Content-Security-Policy', "sandbox; default-src 'none'");
    const use = isPicture(stored.contentType) ? 'inline' : 'attachment';
    response.setHeader('Content-Disposition', `${use}; filename*=UTF-8''${inHeader(filename)}`);
    response.setHeader('X-Content-Type-Options', 'nosniff');
    response.setHeader('Content-Type', typeOf(stored));
    const isChanging = stored.contentType === playlistType;
    if (isChanging) response.setHeader('Cache-Control', 'no-store');
    const sentFile = { path: join(this.#folder, file), size, isChanging };
    if (!(await sendFile(sentFile, request, response)))
      throw new ObjectStoreHttpError(416, 'InvalidRange');
  }
}
