import { setImmediate as handleRequests } from 'node:timers/promises';
import { joinedLetter, joinWords } from '#base/unspaced.ts';
import { normalizeSearchText, softHyphens } from '#i18n/normalizeSearchText.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { Database, isDamage, removeDatabase } from '../core/database.ts';
import { searchIn } from '../core/databaseFiles.ts';
import { turnMs, waitAWhile } from '../core/patience.ts';
import type { State } from '../core/state.ts';
import type { Collections } from '../collections.ts';
import { namesOf, relationsOf } from '../profile/relations.ts';
import { ownWords } from '../summary/ownWords.ts';

const joined = joinedLetter.source;

/** Matches a word. In languages that don't separate all words by spaces, it matches a row of words with its spaces. */
const wordPattern = new RegExp(
  `(?:${joined})+(?: +(?:${joined})+)*|(?:(?!${joined})[\\p{L}\\p{M}\\p{N}])+`,
  'gu',
);

const wordsIn = (text: string): string[] =>
  text.normalize('NFKC').replaceAll(softHyphens, '').match(wordPattern) ?? [];

/** Stands for a space between two characters of a term. */
const gap = '·';

/** Splits a text into pairs of characters: "주간 회의" into 주간, 간·회, 회의 and 의. */
function pairsIn(words: string): string[] {
  const characters = [...words.replaceAll(/ +/g, gap)];
  return characters.flatMap((character, index) => {
    if (character === gap) return [];
    const next = characters[index + 1] ?? '';
    return character + next + (next === gap ? characters[index + 2] : '');
  });
}

/** Caches the results of `termOf`, because most words occur often. */
const knownTerms = new Map<string, string>();

/** Returns the form in which a word is compared, so that a search for "reserve" finds "Réserves". */
function termOf(word: string): string {
  const knownTerm = knownTerms.get(word);
  if (knownTerm !== undefined) return knownTerm;
  const term = normalizeSearchText(word).replace(/(?<=[a-z]{3})(?<!s)s$/, '');
  if (knownTerms.size > 50_000) knownTerms.clear();
  knownTerms.set(word, term);
  return term;
}

/** Returns the words of a text in the form in which they are compared. */
export const termsOf = (text: string): string[] =>
  wordsIn(text)
    .flatMap((word) => (joinedLetter.test(word) ? pairsIn(word) : word))
    .map(termOf);

/** A term to search for, and the form that it has if the text contains a space there. */
type QueryTerm = [term: string, withGap?: string];

/**
 * Returns the words of a query in the form in which they are compared. "주간회의" also finds "주간 회의", but a word of
 * two characters must not contain a space: "주간" would find "이번 주 간단히".
 */
export const queryTermsOf = (text: string): QueryTerm[] =>
  wordsIn(text.replaceAll(/\s/g, '\n'))
    .flatMap((word): QueryTerm[] => {
      if (!joinedLetter.test(word)) return [[termOf(word)]];
      const pairs = pairsIn(word);
      if (pairs.length < 3) return [[termOf(pairs[0]!)]];
      // Leave out the last item. It is a single character, which the pair before it already contains.
      return pairs.slice(0, -1).map((pair) => [termOf(pair), termOf([...pair].join(gap))]);
    })
    .filter(([term]) => term);

/** Returns the phrases that find a name in the index, whether its parts are separated by a space or not. */
function phrasesOf(name: string): string[] {
  const terms = queryTermsOf(joinWords(name));
  if (terms.length === 0) return [];
  const phrase = terms.map(([term]) => term);
  const withGaps = terms.flatMap(([, withGap], index) =>
    withGap ? [phrase.with(index, withGap)] : [],
  );
  return [phrase, ...withGaps].map((each) => `"${each.join(' ')}"`);
}

/**
 * Name of the table that stores which changes are indexed. If texts are split into words in a new way, rename the
 * table, so that all moments are indexed again.
 */
const progress = 'progress_5';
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
  otherNames(uid: number, spellings: QueryTerm): string[] {
    const people = relationsOf(this.state).of(uid);
    const hasWord = (name: string) =>
      termsOf(name).some((term) => spellings.some((word) => term.startsWith(word!)));
    return people.flatMap((person) => {
      const names = namesOf(this.state, person);
      const others = names.length > 1 ? names.filter((name) => !hasWord(name)) : names;
      return others.length < names.length ? others : [];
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
    const searchedTerms = terms
      .map((spellings) => {
        const words = spellings.flatMap((word) => [`"${word}"`, `"${word}"*`]);
        const others = this.otherNames(uid, spellings).flatMap(phrasesOf);
        return `(${[...words, ...others].join(' OR ')})`;
      })
      .join(` ${combineWith} `);
    for (let last: number | undefined = 0; last !== undefined && !this.state.isClosed;) {
      const found = this.#rankAfter(last, uid, searchedTerms);
      for (const { id, rank } of found) ranks.set(String(id), rank);
      last = found.length === rankedAtOnce ? found.at(-1)!.id : undefined;
      if (last) await handleRequests();
    }
    return ranks;
  }

  #rankAfter(last: number, uid: number, searchedTerms: string) {
    if (this.state.isForgotten(uid)) return [];
    return this.#on((database) => {
      if (!hasWords(database, uid)) return [];
      const table = tableOf(uid);
      const sql = `
        SELECT rowid AS id, -bm25(${table}, 4, 3, 2, 1) AS rank FROM ${table}
        WHERE ${table} MATCH ? AND rowid > ? ORDER BY rowid LIMIT ${rankedAtOnce}`;
      return database.all<{ id: number; rank: number }>(sql, searchedTerms, last);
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
