import MiniSearch from 'minisearch';
import type { Shelves } from '../shelves.ts';

type Moment = ReturnType<Shelves['moments']['of']>[number];
type Transcript = NonNullable<ReturnType<Shelves['transcripts']['find']>>;

interface Words {
  id: string;
  title: string;
  people: string;
  summary: string;
  spoken: string;
}

interface Index {
  search: MiniSearch<Words>;
  /** What each moment was read from. */
  read: Map<string, [moment: Moment, transcript?: Transcript]>;
}

/** Written without blanks, where each character may begin a word. */
const unspaced = /[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}]/u;

function pairsIn(text: string): string[] {
  const characters = [...text];
  return characters.map((character, place) => character + (characters[place + 1] ?? ''));
}

const tokenize = (text: string): string[] =>
  (text.match(/[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}]+|[\p{L}\p{M}\p{N}]+/gu) ?? []).flatMap((word) =>
    unspaced.test(word) ? pairsIn(word) : word,
  );

/** In a query the last character stands for no word of its own. */
const tokenizeQuery = (text: string): string[] =>
  tokenize(text).filter(
    (word, place, words) =>
      !(unspaced.test(word) && [...word].length === 1 && words[place - 1]?.endsWith(word)),
  );

/** "Réserves" and "reserve" are the same to whoever looks for them. */
const processTerm = (word: string): string =>
  word
    .normalize('NFKD')
    .replaceAll(/\p{Mn}/gu, '')
    .toLowerCase()
    .replace(/(?<=[a-z]{3})(?<!s)s$/, '');

const newIndex = (): Index => ({
  search: new MiniSearch<Words>({
    fields: ['title', 'people', 'summary', 'spoken'],
    tokenize,
    processTerm,
    searchOptions: {
      tokenize: tokenizeQuery,
      prefix: true,
      boost: { title: 4, people: 3, summary: 2 },
    },
  }),
  read: new Map(),
});

const indexes = new WeakMap<Shelves, Map<number, Index>>();

/** The user's moments as they are now, made ready to be searched. */
function indexOf(shelves: Shelves, uid: number): Index {
  const ofAll = indexes.get(shelves) ?? new Map<number, Index>();
  indexes.set(shelves, ofAll);
  const index = ofAll.get(uid) ?? newIndex();
  ofAll.set(uid, index);

  const { search, read } = index;
  const gone = new Set(read.keys());
  for (const detail of shelves.moments.of(uid)) {
    const { id: number, title, summary } = detail.moment!;
    const id = String(number);
    const transcript = shelves.transcripts.find(uid, number);
    const before = read.get(id);
    gone.delete(id);
    if (before && before[0] === detail && before[1] === transcript) continue;
    const segments = transcript?.segments ?? [];
    const people = new Set(segments.map(({ speaker }) => speaker?.displayName ?? ''));
    const spoken = segments.map(({ text }) => text).join('\n');
    const words = { id, title, people: [...people].join('\n'), summary, spoken };
    if (before) search.replace(words);
    else search.add(words);
    read.set(id, [detail, transcript]);
  }
  for (const id of gone) {
    search.discard(id);
    read.delete(id);
  }
  return index;
}

/** How well each moment fits the words, by its id: in its title, its people, its summary and what was said. */
export function rankMoments(
  shelves: Shelves,
  uid: number,
  query: string,
  { combineWith = 'AND' }: { combineWith?: 'AND' | 'OR' } = {},
): Map<string, number> {
  const found = indexOf(shelves, uid).search.search(query, { combineWith });
  return new Map(found.map(({ id, score }) => [id as string, score]));
}
