import type { Collections } from '../collections.ts';
import { waitAWhile } from '../core/patience.ts';
import type { State } from '../core/state.ts';
import { namesOf, relationsOf } from '../profile/relations.ts';
import { MomentIndex } from './momentIndex.ts';
import { phrasesOf, queryTermsOf, type QueryTerm, termsOf } from './searchTerms.ts';

/** Finds moments by their titles, speakers, summaries, transcripts, links and files. */
export class MomentSearch {
  readonly index;

  constructor(
    private readonly state: State,
    collections: Collections,
  ) {
    this.index = new MomentIndex(state, collections);
  }

  /** Returns how well each moment matches a query, by the moment's id. Doesn't block the service. */
  async rank(uid: number, query: string, combineWith: 'AND' | 'OR' = 'AND') {
    const ranks = new Map<string, number>();
    // On a full disk, indexing fails. Moments that were indexed before can still be found.
    await waitAWhile(this.index.update());
    const terms = queryTermsOf(query);
    if (terms.length === 0) return ranks;
    const indexQuery = terms.map((term) => this.#queryFor(uid, term)).join(` ${combineWith} `);
    for await (const { id, rank } of this.index.match(uid, indexQuery)) ranks.set(String(id), rank);
    return ranks;
  }

  /** Returns the part of an FTS5 query that finds a term, or people with this term in one of their names. */
  #queryFor(uid: number, spellings: QueryTerm) {
    // A whole word matches twice, so it counts more than the beginning of a word.
    const words = spellings.flatMap((word) => [`"${word}"`, `"${word}"*`]);
    const names = this.otherNames(uid, spellings).flatMap(phrasesOf);
    return `(${[...words, ...names].join(' OR ')})`;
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
}
