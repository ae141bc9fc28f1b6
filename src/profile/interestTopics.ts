/*
 * Pairs the words for the interest topics with the members of the schema's enum. The table is the
 * one source: the type of the words is derived from its keys.
 */
import { InterestTopic as InterestTopicEnum } from '#schema/vorlane/identity/v1/user_pb.ts';

/** What a user can be interested in, in the order in which it is offered. */
export const interestTopics = {
  work_efficiency: InterestTopicEnum.WORK_EFFICIENCY,
  business_wealth: InterestTopicEnum.BUSINESS_WEALTH,
  learning_research: InterestTopicEnum.LEARNING_RESEARCH,
  technology_frontier: InterestTopicEnum.TECHNOLOGY_FRONTIER,
  psychology_self: InterestTopicEnum.PSYCHOLOGY_SELF,
  sports_health: InterestTopicEnum.SPORTS_HEALTH,
  design_creation: InterestTopicEnum.DESIGN_CREATION,
  film_reading: InterestTopicEnum.FILM_READING,
  emotion_social: InterestTopicEnum.EMOTION_SOCIAL,
  family_companionship: InterestTopicEnum.FAMILY_COMPANIONSHIP,
  travel_life: InterestTopicEnum.TRAVEL_LIFE,
  society_current_affairs: InterestTopicEnum.SOCIETY_CURRENT_AFFAIRS,
} as const;

/**
 * A topic added to the table is accepted here at once, and one removed fails to compile where it
 * is still written. 'travel_life' fits, the enum's TRAVEL_LIFE does not.
 */
export type InterestTopic = keyof typeof interestTopics;
