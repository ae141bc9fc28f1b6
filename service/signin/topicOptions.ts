import { readFileSync } from 'node:fs';
import { enumValue, type WordOf } from '#schema/readers/enumWords.ts';
import { InterestTopic } from '#schema/vorlane/identity/v1/user_pb.ts';

type Topic = WordOf<typeof InterestTopic>;

/** Returns the topics that the onboarding offers, with their names from the client's texts. */
export function topicOptions(language: string) {
  const texts = new URL(`../../locales/${language}/onboard.json`, import.meta.url);
  const { topics } = JSON.parse(readFileSync(texts, 'utf8')) as { topics: Record<Topic, string> };
  return Object.entries(topics).map(([topic, label]) => ({
    topic: enumValue(InterestTopic, topic as Topic),
    label,
  }));
}
