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
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { singleFlight } from '#base/singleFlight.ts';
import { flushFolder, flushLargeFile } from './flush.ts';
import { Grants } from './grants.ts';
import { ObjectStoreHttpError } from './httpError.ts';
import { yieldRegularly } from './patience.ts';
import type { State } from './state.ts';

interface StoredObject {
  file: string;
  contentType: string;
  size: number;
  sha256: string;
  /** The number of pieces that were appended. Undefined if the object was written as a whole. */
  pieces?: number;
}

type Content = Uint8Array | AsyncIterable<Uint8Array>;

async function digestOf(path: string) {
  const hash = createHash('sha256');
  for await (const bytes of createReadStream(path)) hash.update(bytes as Buffer);
  return hash.digest('hex');
}

/** The ending of files that are being written or deleted. */
const temporaryEnding = '.part';

/** Conditions that are checked after the content of a new object has been written. */
interface Conditions {
  mayReplace?: boolean;
  /** The expected digest of the content. */
  sha256?: string;
  grant?: string;
}

/** Stores files by keys such as "7/exports/12". */
export class ObjectStore {
  readonly #folder: string;
  readonly #objects;
  readonly grants = new Grants();

  constructor(private readonly state: State) {
    this.#folder = join(state.folder, 'objects');
    this.#objects = state.table<StoredObject>('objects');
    mkdirSync(this.#folder, { recursive: true });
    this.#tidyTemporaryFiles();
  }

  /** Handles the files that were being written or deleted when the service was killed. */
  #tidyTemporaryFiles() {
    for (const name of readdirSync(this.#folder).filter((each) => each.endsWith(temporaryEnding))) {
      const file = name.slice(0, -temporaryEnding.length);
      if (this.#objects.with('file', file).length > 0) this.#moveIntoPlace(file);
      else rmSync(join(this.#folder, name), { force: true });
    }
  }

  /**
   * Gives a file its final name, after its record was stored. If the service is killed in between, the next start does
   * this.
   */
  #moveIntoPlace(file: string) {
    renameSync(join(this.#folder, file + temporaryEnding), join(this.#folder, file));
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

  put(key: string, contentType: string, content: Content, conditions?: Conditions) {
    return this.make(key, contentType, (path) => writeFile(path, content), conditions);
  }

  /** Joins several objects to a new one. */
  join(keys: string[], key: string, contentType: string) {
    return this.put(key, contentType, this.#contentsOf(keys));
  }

  /** Appends a piece to an object. Ignores a piece that was already appended. */
  append(key: string, contentType: string, piece: number, bytes: Uint8Array) {
    // The name depends only on the key, so that a repeated attempt overwrites the file of a failed one.
    const name = createHash('sha256').update(key).digest('hex');
    const stored = this.find(key) ?? { file: name, size: 0, sha256: '', pieces: 0 };
    const { file, size, sha256, pieces = 0 } = stored;
    if (piece <= pieces) return;
    this.#expectOwner(key);
    const path = join(this.#folder, file);
    // Remove what a failed attempt has left after the last complete piece.
    if (size > 0) truncateSync(path, size);
    writeFileSync(path, bytes, { flag: size > 0 ? 'a' : 'w', flush: true });
    if (size === 0) flushFolder(this.#folder);
    this.#objects.put(key, {
      file,
      contentType,
      sha256,
      size: size + bytes.length,
      pieces: piece,
    });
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
    { mayReplace = true, sha256 = '', grant = '' }: Conditions = {},
  ) {
    const file = randomBytes(16).toString('hex');
    const temporaryPath = join(this.#folder, file + temporaryEnding);
    try {
      await work(temporaryPath);
      await flushLargeFile(temporaryPath);
      flushFolder(this.#folder);
      const { size } = statSync(temporaryPath);
      const stored = { file, contentType, size, sha256: await digestOf(temporaryPath) };
      if (sha256 && sha256 !== stored.sha256) throw new ObjectStoreHttpError(400, 'BadDigest');
      // Check these conditions only now, because they may have changed while the file was written. If an object is
      // uploaded several times at once, the first complete upload is kept.
      if (!mayReplace) this.expectFree(key);
      this.#expectOwner(key);
      this.grants.expect(grant);
      const earlier = this.find(key);
      this.#objects.put(key, stored);
      this.#moveIntoPlace(file);
      if (earlier) this.#removeFile(earlier.file);
      return stored;
    } catch (failure) {
      rmSync(temporaryPath, { force: true });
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
    this.#removeFile(stored.file);
    this.#objects.delete(key);
  }

  /**
   * Renames a file and then deletes it in the background. Deleting a long recording at once would block the service.
   */
  #removeFile(file: string) {
    const path = join(this.#folder, file);
    if (!existsSync(path)) return;
    renameSync(path, path + temporaryEnding);
    rm(path + temporaryEnding, { force: true }, () => undefined);
  }

  /** Returns the keys and sizes of the objects in a folder, such as "7/exports/". */
  list(folder: string) {
    return this.#objects.under(folder).map(([key, { size }]) => ({ key, size }));
  }

  deleteFolder(folder: string) {
    for (const { key } of this.list(folder)) this.delete(key);
  }

  /** Deletes a folder that may contain thousands of objects, without blocking the service. */
  async deleteLargeFolder(folder: string) {
    const nextTurn = yieldRegularly();
    const keys = this.#objects.idsUnder(folder);
    for (const key of keys) {
      const stored = this.#objects.get(key);
      if (stored) this.#removeFile(stored.file);
      await nextTurn();
    }
    await this.#objects.deleteInSteps(keys);
  }

  /** Throws if the object already exists. */
  expectFree(key: string) {
    if (this.find(key)) throw new ObjectStoreHttpError(409, 'FileAlreadyExists');
  }

  /** Throws if the owner's account was deleted. This can happen during an upload. */
  #expectOwner(key: string) {
    const [, uid] = /^(?:public\/)?(\d+)\//.exec(key) ?? [];
    if (uid && !this.state.table('accounts').get(uid))
      throw new ObjectStoreHttpError(403, 'AccessDenied');
  }
}
