import { enumValue, type WordOf } from '#schema/readers/enumWords.ts';
import { ProfileAttentionTopic } from '#schema/vorlane/profile/v1/attention_pb.ts';
import { languageFor } from '../core/language.ts';
import { yieldRegularly } from '../core/patience.ts';
import { topicOptions } from '../signin/topicOptions.ts';
import type { Line } from './spokenLines.ts';
import { allTexts, textsFor } from './texts/profileTexts.ts';

type Topic = WordOf<typeof ProfileAttentionTopic>;

const wordsIn = (text: string) => text.split(' ');

/** Topic of each known word. Contains the words of all languages, because people mix them. */
const keywordsByTopic = new Map(
  allTexts.flatMap(({ keywords }) =>
    Object.entries(keywords).flatMap(([topic, words]) =>
      wordsIn(words).map((word) => [word.toLowerCase(), topic as Topic] as const),
    ),
  ),
);

const latinWord = /\p{Script=Latin}[\p{Script=Latin}-]*/gu;

/** Matches known words that are not in Latin script. */
const otherWord = new RegExp(
  [...keywordsByTopic.keys()].filter((word) => !/^\p{Script=Latin}/u.test(word)).join('|'),
  'gu',
);

/** Returns the known words in a text. “Photographs” counts as “photograph”. */
function knownWordsIn(text: string): string[] {
  const lower = text.toLowerCase();
  const latin = (lower.match(latinWord) ?? []).flatMap(
    (word) =>
      [word, word.replace(/s$/, ''), word.replace(/es$/, '')].find((form) =>
        keywordsByTopic.has(form),
      ) ?? [],
  );
  return [...latin, ...(lower.match(otherWord) ?? [])];
}

/** Returns the known words in the lines, most frequent first, each with the lines that contain it. */
export async function wordsSaid(lines: readonly Line[]) {
  const nextTurn = yieldRegularly();
  const said = new Map<string, { topic: Topic; word: string; where: Line[]; count: number }>();
  for (const line of lines) {
    for (const word of knownWordsIn(line.text)) {
      const entry = said.get(word) ?? {
        topic: keywordsByTopic.get(word)!,
        word,
        where: [],
        count: 0,
      };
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

/** Returns the topics of the words, most mentioned first. */
function ranked(words: readonly WordSaid[]): Topic[] {
  const topics = [...new Set(words.map(({ topic }) => topic))];
  return topics.sort((one, other) => mentionsOf(words, other) - mentionsOf(words, one));
}

/** Returns the topic of the first known word in a text, or undefined if there is none. */
export function topicOf(text: string): Topic | undefined {
  const [word] = knownWordsIn(text);
  return word ? keywordsByTopic.get(word) : undefined;
}

/** Returns a function that names topics in the language of the request. */
export function topicNames(language?: string) {
  const options = topicOptions(languageFor(language));
  return (topic: Topic) =>
    options.find((option) => Number(option.topic) === enumValue(ProfileAttentionTopic, topic))!
      .label;
}

/** Returns the topics of `lines`, and how their ranks differ from those in `earlier`. */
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

/** Returns example words for each topic, for users who have no conversations yet. */
export function presetKeywords(language?: string) {
  const nameOf = topicNames(language);
  return Object.entries(textsFor(language).keywords).map(([topic, words]) => ({
    topic: enumValue(ProfileAttentionTopic, topic as Topic),
    label: nameOf(topic as Topic),
    keywords: wordsIn(words),
  }));
}
