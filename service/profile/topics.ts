import { enumValue, type WordOf } from '#schema/readers/enumWords.ts';
import { ProfileAttentionTopic } from '#schema/vorlane/profile/v1/attention_pb.ts';
import { languageFor } from '../core/language.ts';
import { yieldRegularly } from '../core/patience.ts';
import { topicOptions } from '../signin/topicOptions.ts';
import type { Line } from './spokenLines.ts';
import { allTexts, textsFor } from './texts/profileTexts.ts';

type Topic = WordOf<typeof ProfileAttentionTopic>;

const wordsIn = (text: string) => text.split(' ');

/** The topics by the words that tell of them, in all languages: people mix them. */
const known = new Map(
  allTexts.flatMap(({ keywords }) =>
    Object.entries(keywords).flatMap(([topic, words]) =>
      wordsIn(words).map((word) => [word.toLowerCase(), topic as Topic] as const),
    ),
  ),
);

const latinWord = /\p{Script=Latin}[\p{Script=Latin}-]*/gu;

/** Between others a character belongs to another word: 夫 to 大丈夫, 책 to 정책. Korean words end in a particle. */
function alone(word: string): string {
  if (word.length > 1) return word;
  return /\p{Script=Hangul}/u.test(word)
    ? `(?<!\\p{L})${word}(?=[은는이가을를의에도로과와만]|\\P{L}|$)`
    : `(?<!\\p{Script=Han})${word}(?!\\p{Script=Han})`;
}

/** Words of languages that write them together. */
const otherWord = new RegExp(
  [...known.keys()]
    .filter((word) => !/^\p{Script=Latin}/u.test(word))
    .map(alone)
    .join('|'),
  'gu',
);

/** “Photographs” counts as “photograph”. A conversation may last ten hours, so each text is read once. */
function knownWordsIn(text: string): string[] {
  const lower = text.toLowerCase();
  const latin = (lower.match(latinWord) ?? []).flatMap(
    (word) =>
      [word, word.replace(/s$/, ''), word.replace(/es$/, '')].find((form) => known.has(form)) ?? [],
  );
  return [...latin, ...(lower.match(otherWord) ?? [])];
}

/** Which words were said, and where; the one said most often first. Others have their turns meanwhile. */
export async function wordsSaid(lines: readonly Line[]) {
  const nextTurn = yieldRegularly();
  const said = new Map<string, { topic: Topic; word: string; where: Line[]; count: number }>();
  for (const line of lines) {
    for (const word of knownWordsIn(line.text)) {
      const entry = said.get(word) ?? { topic: known.get(word)!, word, where: [], count: 0 };
      said.set(word, entry);
      entry.count += 1;
      if (entry.where.at(-1) !== line) entry.where.push(line);
    }
    await nextTurn();
  }
  return [...said.values()].sort((one, other) => other.count - one.count);
}

type WordSaid = Awaited<ReturnType<typeof wordsSaid>>[number];

const mentionsOf = (words: readonly WordSaid[], topic: Topic) =>
  words.reduce((sum, each) => sum + (each.topic === topic ? each.count : 0), 0);

/** The topics that were spoken of, the one spoken of most first. */
function ranked(words: readonly WordSaid[]): Topic[] {
  const topics = [...new Set(words.map(({ topic }) => topic))];
  return topics.sort((one, other) => mentionsOf(words, other) - mentionsOf(words, one));
}

/** What the line is about, if it holds a word that is known. */
export function topicOf(text: string): Topic | undefined {
  const [word] = knownWordsIn(text);
  return word ? known.get(word) : undefined;
}

/** The names of the topics in the language of the request. */
export function topicNames(language?: string) {
  const options = topicOptions(languageFor(language));
  return (topic: Topic) =>
    options.find((option) => Number(option.topic) === enumValue(ProfileAttentionTopic, topic))!
      .label;
}

/** What people spoke about, compared with the time before. */
export async function attentionTo(
  lines: readonly Line[],
  earlier: readonly Line[],
  language?: string,
) {
  const nameOf = topicNames(language);
  const words = await wordsSaid(lines);
  const before = ranked(await wordsSaid(earlier));
  const total = words.reduce((sum, { count }) => sum + count, 0);
  return ranked(words).map((topic, index) => {
    const mentionCount = mentionsOf(words, topic);
    const rankBefore = before.indexOf(topic);
    const terms = words.filter((each) => each.topic === topic);
    return {
      topic: enumValue(ProfileAttentionTopic, topic),
      name: nameOf(topic),
      sharePercent: Math.round((1000 * mentionCount) / total) / 10,
      rank: index + 1,
      rankChange: rankBefore < 0 ? undefined : rankBefore - index,
      mentionCount,
      terms: terms.slice(0, 8).map(({ word, count }) => ({
        term: word,
        weight: count / terms[0]!.count,
        mentionCount: count,
      })),
    };
  });
}

/** Words that stand for each topic while nothing was said yet. */
export function presetKeywords(language?: string) {
  const nameOf = topicNames(language);
  return Object.entries(textsFor(language).keywords).map(([topic, words]) => ({
    topic: enumValue(ProfileAttentionTopic, topic as Topic),
    label: nameOf(topic as Topic),
    keywords: wordsIn(words),
  }));
}
