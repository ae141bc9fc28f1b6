import { joinedLetter, joinWords } from '#base/unspaced.ts';
import { normalizeSearchText, softHyphens } from '#i18n/normalizeSearchText.ts';

/** Matches a letter of a language that doesn't separate all words by spaces. */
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
const cachedTerms = new Map<string, string>();

/** Returns the form in which a word is compared, so that a search for "reserve" finds "Réserves". */
function termOf(word: string): string {
  const cachedTerm = cachedTerms.get(word);
  if (cachedTerm !== undefined) return cachedTerm;
  const term = normalizeSearchText(word).replace(/(?<=[a-z]{3})(?<!s)s$/, '');
  if (cachedTerms.size > 50_000) cachedTerms.clear();
  cachedTerms.set(word, term);
  return term;
}

/** Returns the words of a text in the form in which they are compared. */
export const termsOf = (text: string): string[] =>
  wordsIn(text)
    .flatMap((word) => (joinedLetter.test(word) ? pairsIn(word) : word))
    .map(termOf);

/** A term to search for, and the form that it has if the text contains a space there. */
export type QueryTerm = [term: string, withGap?: string];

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
export function phrasesOf(name: string): string[] {
  const terms = queryTermsOf(joinWords(name));
  if (terms.length === 0) return [];
  const phrase = terms.map(([term]) => term);
  const withGaps = terms.flatMap(([, withGap], index) =>
    withGap ? [phrase.with(index, withGap)] : [],
  );
  return [phrase, ...withGaps].map((each) => `"${each.join(' ')}"`);
}
