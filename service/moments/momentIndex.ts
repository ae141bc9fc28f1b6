import { join } from 'node:path';
import { setImmediate as handleRequests } from 'node:timers/promises';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { Collections } from '../collections.ts';
import { Database, isDamage, removeDatabase } from '../core/database.ts';
import { turnMs } from '../core/patience.ts';
import type { State } from '../core/state.ts';
import { ownWords } from '../summary/ownWords.ts';
import { termsOf } from './searchTerms.ts';

/**
 * Name of the table that stores which changes are indexed. If texts are split into words in a new way, rename the
 * table, so that all moments are indexed again.
 */
const progress = 'progress_5';
const schema = `CREATE TABLE IF NOT EXISTS ${progress} (change INTEGER)`;

const fileIn = ({ folder }: State) => join(folder, 'search.db');

/** Returns the name of the table with the words of a user. */
const tableOf = (uid: number) => `words_${uid}`;

const hasWords = (database: Database, uid: number) =>
  database.all('SELECT name FROM sqlite_schema WHERE name = ?', tableOf(uid)).length > 0;

/** The number of moments that one query ranks. More would block the service. */
const rankedAtOnce = 1000;

/** The search index with the words of all moments. It can be created again at any time. */
export class MomentIndex {
  #database?: Database;
  /** Set while changed moments are being indexed. */
  #updating?: Promise<void>;

  constructor(
    private readonly state: State,
    private readonly collections: Collections,
  ) {}

  /** Indexes all changed moments without blocking the service. */
  update(): Promise<void> {
    const indexAll = async () => {
      while (!this.state.isClosed && !this.#indexSome()) await handleRequests();
    };
    this.#updating ??= indexAll().finally(() => (this.#updating = undefined));
    return this.#updating;
  }

  /**
   * Indexes changed moments for a few milliseconds, so that the service isn't blocked for long. Returns whether none
   * are left.
   */
  #indexSome(): boolean {
    const end = Date.now() + turnMs;
    return this.#run((database) =>
      database.transact(() => {
        const [row] = database.all<{ change: number }>(`SELECT change FROM ${progress}`);
        let change = row?.change ?? 0;
        const changes = this.state.changesSince(change, 50);
        if (changes.length === 0) return true;
        for (const next of changes) {
          if (!next.isOutdated) this.#indexMoment(database, next.owner, next.id);
          change = next.change;
          if (Date.now() > end) break;
        }
        database.run(`DELETE FROM ${progress}`);
        database.run(`INSERT INTO ${progress} VALUES (?)`, change);
        return false;
      }),
    );
  }

  #indexMoment(database: Database, uid: number, id: string) {
    const texts = this.#textsOf(uid, id);
    // The moment may have been deleted since the change.
    if (!texts) return;
    const table = tableOf(uid);
    if (!hasWords(database, uid))
      database.run(`CREATE VIRTUAL TABLE ${table} USING fts5 (
        title, people, summary, spoken, content = '', contentless_delete = 1, tokenize = 'ascii'
      )`);
    database.run(
      `INSERT OR REPLACE INTO ${table} (rowid, title, people, summary, spoken) VALUES (?, ?, ?, ?, ?)`,
      Number(id),
      ...texts.map((text) => Buffer.from(termsOf(text).join(' '))),
    );
  }

  /** Returns the title, the speakers, the summary with links and files, and the transcript of a moment. */
  #textsOf(uid: number, id: string) {
    const { moment, sources = [] } = this.collections.moments.find(uid, id) ?? {};
    if (!moment) return undefined;
    const segments = this.collections.transcripts.find(uid, id)?.segments ?? [];
    const people = new Set(segments.map(({ speaker }) => speaker?.displayName ?? ''));
    const summaryLines = ownWords(this.collections, uid, moment.id);
    const linksAndFiles = sources.flatMap(({ type, text, assetId }) => [
      type === SourceType.TEXT ? '' : text,
      this.collections.assets.find(uid, assetId)?.filename ?? '',
    ]);
    return [
      moment.title,
      [...people].join('\n'),
      [moment.summary, ...summaryLines, ...linksAndFiles].join('\n'),
      segments.map(({ text }) => text).join('\n'),
    ];
  }

  /**
   * Yields the ids of the user's moments that match an FTS5 query, and how well they match. Doesn't block the service.
   */
  async *match(uid: number, query: string) {
    for (let last: number | undefined = 0; last !== undefined && !this.state.isClosed;) {
      const found = this.#matchAfter(last, uid, query);
      yield* found;
      last = found.length === rankedAtOnce ? found.at(-1)!.id : undefined;
      if (last) await handleRequests();
    }
  }

  #matchAfter(last: number, uid: number, query: string) {
    if (this.state.isForgotten(uid)) return [];
    return this.#run((database) => {
      if (!hasWords(database, uid)) return [];
      const table = tableOf(uid);
      const sql = `
        SELECT rowid AS id, -bm25(${table}, 4, 3, 2, 1) AS rank FROM ${table}
        WHERE ${table} MATCH ? AND rowid > ? ORDER BY rowid LIMIT ${rankedAtOnce}`;
      return database.all<{ id: number; rank: number }>(sql, query, last);
    });
  }

  delete(uid: number, id: bigint) {
    this.#run((database) => {
      if (hasWords(database, uid))
        database.run(`DELETE FROM ${tableOf(uid)} WHERE rowid = ?`, Number(id));
    });
  }

  /** Deletes the index and creates it again. This removes the words of deleted accounts. */
  rebuild() {
    this.#removeFile();
    this.update().catch(console.error);
  }

  /** Runs work on the index. If the index is damaged, deletes it and creates a new one. */
  #run<Result>(work: (database: Database) => Result): Result {
    const open = () => new Database(fileIn(this.state), schema);
    try {
      this.#database ??= open();
      return work(this.#database);
    } catch (failure) {
      if (!isDamage(failure)) throw failure;
      this.#removeFile();
      this.#database = open();
      return work(this.#database);
    }
  }

  #removeFile() {
    this.#database?.abandon();
    this.#database = undefined;
    removeDatabase(fileIn(this.state));
  }

  close() {
    this.#database?.close();
    this.#database = undefined;
  }
}
