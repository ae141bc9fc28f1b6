import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import { findTexts } from '#i18n/tables.ts';
import { enumValue, type WordOf } from '#schema/readers/enumWords.ts';
import { InterestTopic } from '#schema/vorlane/identity/v1/user_pb.ts';
import '../core/clientTexts.ts';

type Topic = WordOf<typeof InterestTopic>;

/** Returns the topics that the onboarding offers, with their names from the client's texts. */
export function topicOptions(language: LanguageCode) {
  const topics = findTexts(language, 'onboard.topics') as Record<Topic, string>;
  return Object.entries(topics).map(([topic, label]) => ({
    topic: enumValue(InterestTopic, topic as Topic),
    label,
  }));
}
