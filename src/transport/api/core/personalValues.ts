/*
 * Fixed tables that tie the client's words to the enum values of the profile schemas. Indexing by
 * word gives the value to send, and a search such as wordOf does the reverse. That search returns
 * the first match, so two words in one table must not share a value.
 */
import { ScheduleEventStatus } from '#schema/vorlane/profile/v1/schedule_pb.ts';
import {
  HotwordSuggestionSource,
  SuggestionKind,
} from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import { UserTodoOrigin, UserTodoStatus } from '#schema/vorlane/profile/v1/todo_pb.ts';

/** The words for suggestions, todos and schedules, each with its value on the wire. */
export const SUGGESTION_KIND_ENUM = {
  profile_relation: SuggestionKind.PROFILE_RELATION,
  user_hotword: SuggestionKind.USER_HOTWORD,
  user_todo: SuggestionKind.USER_TODO,
  profile_relation_edge: SuggestionKind.PROFILE_RELATION_EDGE,
  schedule_event: SuggestionKind.SCHEDULE_EVENT,
  voiceprint: SuggestionKind.VOICEPRINT,
  profile_goal: SuggestionKind.PROFILE_GOAL,
} as const;

export const HOTWORD_SUGGESTION_SOURCE_ENUM = {
  knowledge_graph: HotwordSuggestionSource.KNOWLEDGE_GRAPH,
  transcript: HotwordSuggestionSource.TRANSCRIPT,
  chat: HotwordSuggestionSource.CHAT,
} as const;

/**
 * A status other than these two has no word, so wordOf would return undefined for it.
 */
export const TODO_STATUS_ENUM = {
  pending: UserTodoStatus.PENDING,
  completed: UserTodoStatus.COMPLETED,
} as const;

export const TODO_ORIGIN_ENUM = {
  suggested: UserTodoOrigin.SUGGESTED,
  user_created: UserTodoOrigin.USER_CREATED,
  kg_inferred: UserTodoOrigin.KG_INFERRED,
} as const;

export const SCHEDULE_STATUS_PB = {
  scheduled: ScheduleEventStatus.SCHEDULED,
  cancelled: ScheduleEventStatus.CANCELLED,
  done: ScheduleEventStatus.DONE,
} as const;
