import { setImmediate as handleRequests } from 'node:timers/promises';
import { unspaced } from '#base/unspaced.ts';
import { normalizeSearchText } from '#i18n/normalizeSearchText.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { Database, isDamage, removeDatabase } from '../core/database.ts';
import { searchIn } from '../core/databaseFiles.ts';
import { turnMs, waitAWhile } from '../core/patience.ts';
import type { State } from '../core/state.ts';
import type { Collections } from '../collections.ts';
import { namesOf, relationsOf } from '../profile/relations.ts';
import { ownWords } from '../summary/ownWords.ts';

/**
 * Matches characters of languages that don't separate all words by spaces. Korean is included, because a Korean word
 * may contain several others.
 */
const joined = new RegExp(`${unspaced.source}|\\p{sc=Hang}`, 'u');
const wordPattern = new RegExp(
  `(?:${joined.source})+|(?:(?!${joined.source})[\\p{L}\\p{M}\\p{N}])+`,
  'gu',
);

function pairsIn(text: string): string[] {
  const characters = [...text];
  return characters.map((character, place) => character + (characters[place + 1] ?? ''));
}

const tokenize = (text: string): string[] =>
  (text.normalize('NFKC').match(wordPattern) ?? []).flatMap((word) =>
    joined.test(word) ? pairsIn(word) : word,
  );

/** Caches the results of `termOf`, because most words occur often. */
const knownTerms = new Map<string, string>();

/** Returns the form in which a word is compared, so that a search for "reserve" finds "Réserves". */
function termOf(word: string): string {
  const known = knownTerms.get(word);
  if (known !== undefined) return known;
  const term = normalizeSearchText(word).replace(/(?<=[a-z]{3})(?<!s)s$/, '');
  if (knownTerms.size > 50_000) knownTerms.clear();
  knownTerms.set(word, term);
  return term;
}

/** Returns the words of a text in the form in which they are compared. */
export const termsOf = (text: string): string[] => tokenize(text).map(termOf);

/**
 * Returns the words of a query in the form in which they are compared. A text without spaces is split into pairs of
 * characters, without the single character at its end.
 */
const queryTermsOf = (text: string): string[] =>
  tokenize(text)
    .filter(
      (word, place, words) =>
        !(joined.test(word) && [...word].length === 1 && words[place - 1]?.endsWith(word)),
    )
    .map(termOf)
    .filter(Boolean);

/**
 * Name of the table that stores which changes are indexed. If texts are split into words in a new way, rename the
 * table, so that all moments are indexed again.
 */
const progress = 'progress_4';
const schema = `CREATE TABLE IF NOT EXISTS ${progress} (change INTEGER)`;

/** Returns the name of the table with the words of a user. */
const tableOf = (uid: number) => `words_${uid}`;

const hasWords = (database: Database, uid: number) =>
  database.all('SELECT name FROM sqlite_schema WHERE name = ?', tableOf(uid)).length > 0;

/** The number of moments that one query ranks. More would block the service. */
const rankedAtOnce = 1000;

/** Finds moments by their titles, speakers, summaries, transcripts, links and files. */
export class MomentSearch {
  #database?: Database;
  #reading?: Promise<void>;

  constructor(
    private readonly state: State,
    private readonly collections: Collections,
  ) {}

  /** Runs work on the index. If the index is damaged, deletes it and creates a new one. */
  #on<Result>(work: (database: Database) => Result): Result {
    const open = () => new Database(searchIn(this.state.folder), schema);
    try {
      this.#database ??= this.state.withReserve(open);
      return work(this.#database);
    } catch (failure) {
      if (!isDamage(failure)) throw failure;
      this.#remove();
      this.#database = open();
      return work(this.#database);
    }
  }

  #read(database: Database, uid: number, id: string) {
    const table = tableOf(uid);
    if (!hasWords(database, uid))
      database.run(`CREATE VIRTUAL TABLE ${table} USING fts5 (
        title, people, summary, spoken, content = '', contentless_delete = 1, tokenize = 'ascii'
      )`);
    const { moment, sources } = this.collections.moments.find(uid, id) ?? {};
    if (!moment) return;
    const segments = this.collections.transcripts.find(uid, id)?.segments ?? [];
    const people = new Set(segments.map(({ speaker }) => speaker?.displayName ?? ''));
    const spoken = segments.map(({ text }) => text).join('\n');
    const beside = sources!.flatMap(({ type, text, assetId }) => [
      type === SourceType.TEXT ? '' : text,
      this.collections.assets.find(uid, assetId)?.filename ?? '',
    ]);
    const summary = [moment.summary, ...ownWords(this.collections, uid, moment.summaryRunId)];
    const texts = [
      moment.title,
      [...people].join('\n'),
      [...summary, ...beside].join('\n'),
      spoken,
    ];
    database.run(
      `INSERT OR REPLACE INTO ${table} (rowid, title, people, summary, spoken) VALUES (?, ?, ?, ?, ?)`,
      Number(id),
      ...texts.map((text) => Buffer.from(termsOf(text).join(' '))),
    );
  }

  /**
   * Indexes changed moments for a few milliseconds, so that the service isn't blocked for long. Returns whether none
   * are left.
   */
  #readOn(): boolean {
    const end = Date.now() + turnMs;
    return this.#on((database) =>
      database.transact(() => {
        let [change = 0] = database
          .all<{ change: number }>(`SELECT change FROM ${progress}`)
          .map((row) => row.change);
        const before = change;
        const changes = this.state.changesSince(change, 50);
        for (const next of changes) {
          if (!next.isOutdated) this.#read(database, next.owner, next.id);
          change = next.change;
          if (Date.now() > end) break;
        }
        if (change === before) return true;
        database.run(`DELETE FROM ${progress}`);
        database.run(`INSERT INTO ${progress} VALUES (?)`, change);
        return false;
      }),
    );
  }

  /** Indexes all changed moments without blocking the service. */
  readAll(): Promise<void> {
    const read = async () => {
      while (!this.state.isClosed && !this.#readOn()) await handleRequests();
    };
    this.#reading ??= read().finally(() => (this.#reading = undefined));
    return this.#reading;
  }

  /**
   * Finds people by a word of their name, and returns their other names. A transcript may contain a name that a person
   * had earlier.
   */
  otherNames(uid: number, word: string): string[][] {
    const people = relationsOf(this.state).of(uid);
    return people.flatMap((person) => {
      const names = namesOf(this.state, person);
      const hasWord = (name: string) => termsOf(name).some((each) => each.startsWith(word));
      const others = names.length > 1 ? names.filter((name) => !hasWord(name)) : names;
      if (others.length === names.length) return [];
      return others.map(queryTermsOf).filter((terms) => terms.length > 0);
    });
  }

  /** Returns how well each moment matches a query, by the moment's id. Doesn't block the service. */
  async rank(uid: number, query: string, combineWith: 'AND' | 'OR' = 'AND') {
    const ranks = new Map<string, number>();
    // On a full disk, indexing fails. Moments that were indexed before can still be found.
    await waitAWhile(this.readAll());
    const terms = queryTermsOf(query);
    if (terms.length === 0) return ranks;
    // A whole word matches twice, so it counts more than the beginning of a word.
    const asked = terms
      .map((term) => {
        const others = this.otherNames(uid, term).map((name) => `"${name.join(' ')}"`);
        return `(${[`"${term}"`, `"${term}"*`, ...others].join(' OR ')})`;
      })
      .join(` ${combineWith} `);
    for (let last: number | undefined = 0; last !== undefined && !this.state.isClosed;) {
      const found = this.#rankAfter(last, uid, asked);
      for (const { id, rank } of found) ranks.set(String(id), rank);
      last = found.length === rankedAtOnce ? found.at(-1)!.id : undefined;
      if (last) await handleRequests();
    }
    return ranks;
  }

  #rankAfter(last: number, uid: number, asked: string) {
    if (this.state.isForgotten(uid)) return [];
    return this.#on((database) => {
      if (!hasWords(database, uid)) return [];
      const table = tableOf(uid);
      const sql = `
        SELECT rowid AS id, -bm25(${table}, 4, 3, 2, 1) AS rank FROM ${table}
        WHERE ${table} MATCH ? AND rowid > ? ORDER BY rowid LIMIT ${rankedAtOnce}`;
      return database.all<{ id: number; rank: number }>(sql, asked, last);
    });
  }

  forget(uid: number, id: bigint) {
    this.#on((database) => {
      if (hasWords(database, uid))
        database.run(`DELETE FROM ${tableOf(uid)} WHERE rowid = ?`, Number(id));
    });
  }

  /** Deletes the index and creates it again. This removes the words of deleted accounts. */
  rebuild() {
    this.#remove();
    this.readAll().catch(console.error);
  }

  #remove() {
    this.#database?.abandon();
    this.#database = undefined;
    removeDatabase(searchIn(this.state.folder));
  }

  close() {
    this.#database?.close();
    this.#database = undefined;
  }
}
