import { enumValue, type WordOf } from '#schema/readers/enumWords.ts';
import { ProfileAttentionTopic } from '#schema/vorlane/profile/v1/attention_pb.ts';
import { topicOptions } from '../signin/topicOptions.ts';
import type { Line } from './said.ts';
import { allTexts, languageFor, textsFor } from './texts/profileTexts.ts';

type Topic = WordOf<typeof ProfileAttentionTopic>;

const wordsIn = (text: string) => text.split(' ');

/** Where words are written apart, “photographs” counts as “photograph”, and “appear” not as “app”. */
const patternOf = (word: string) =>
  new RegExp(/^\p{Script=Latin}/u.test(word) ? `(?<!\\p{L})${word}(e?s)?(?!\\p{L})` : word, 'giu');

/** Every word that tells of a topic, in all languages: people mix them. */
const known = [
  ...new Map(
    allTexts.flatMap(({ keywords }) =>
      Object.entries(keywords).flatMap(([topic, words]) =>
        wordsIn(words).map(
          (word) => [word, { topic: topic as Topic, word, pattern: patternOf(word) }] as const,
        ),
      ),
    ),
  ).values(),
];

/** Which words were said, and where; the one said most often first. */
export function wordsSaid(lines: readonly Line[]) {
  return known
    .map(({ topic, word, pattern }) => {
      const where = lines.filter(({ text }) => text.search(pattern) >= 0);
      const count = where.reduce((sum, { text }) => sum + text.match(pattern)!.length, 0);
      return { topic, word, where, count };
    })
    .filter(({ count }) => count > 0)
    .sort((one, other) => other.count - one.count);
}

type WordSaid = ReturnType<typeof wordsSaid>[number];

const mentionsOf = (words: readonly WordSaid[], topic: Topic) =>
  words.reduce((sum, each) => sum + (each.topic === topic ? each.count : 0), 0);

/** The topics that were spoken of, the one spoken of most first. */
function ranked(words: readonly WordSaid[]): Topic[] {
  const topics = [...new Set(words.map(({ topic }) => topic))];
  return topics.sort((one, other) => mentionsOf(words, other) - mentionsOf(words, one));
}

/** What the line is about, if it holds a word that is known. */
export const topicOf = (text: string): Topic | undefined =>
  known.find(({ pattern }) => text.search(pattern) >= 0)?.topic;

/** The names of the topics in the language of the request. */
export function topicNames(language?: string) {
  const options = topicOptions(languageFor(language));
  return (topic: Topic) =>
    options.find((option) => Number(option.topic) === enumValue(ProfileAttentionTopic, topic))!
      .label;
}

/** What people spoke about, compared with the time before. */
export function attentionTo(lines: readonly Line[], earlier: readonly Line[], language?: string) {
  const nameOf = topicNames(language);
  const words = wordsSaid(lines);
  const before = ranked(wordsSaid(earlier));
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
