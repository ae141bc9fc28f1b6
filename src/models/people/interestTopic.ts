/*
 * Takes the topic words from the schema's enum, so both agree.
 */
import type { WordOf } from '#schema/readers/enumWords.ts';
import type { InterestTopic as InterestTopicEnum } from '#schema/vorlane/identity/v1/user_pb.ts';

export type InterestTopic = WordOf<typeof InterestTopicEnum>;
