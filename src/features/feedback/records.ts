/*
 * Defines the shape of feedback in the application and converts the protobuf message into it.
 * Protobuf gives unset plain fields an empty string or zero, so the conversion turns these into
 * undefined for optional fields.
 */
import { enumWord } from '#schema/readers/enumWords.ts';
import {
  type Feedback,
  FeedbackCategory as FeedbackCategoryEnum,
  FeedbackStatus as FeedbackStatusEnum,
} from '#schema/vorlane/operations/v1/feedback_pb.ts';
import { timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';

/**
 * The names come from the generated enum, so they follow the schema. `UNSPECIFIED` is left out
 * because it isn't a choice.
 */
export type FeedbackCategory = Exclude<keyof typeof FeedbackCategoryEnum, 'UNSPECIFIED'>;
export type FeedbackStatus = Exclude<keyof typeof FeedbackStatusEnum, 'UNSPECIFIED'>;

/** Feedback of a user, and how an administrator has handled it. */
export interface FeedbackItem {
  id: number;
  /**
   * Undefined if the message contains the user id 0.
   */
  user_id?: number;
  username: string;
  phone?: string;
  category: FeedbackCategory;
  content: string;
  contact?: string;
  diagnostic_trace_id?: string;
  /** Path and query of the page on which the feedback was written. */
  page?: string;
  app_version?: string;
  client_info?: string;
  status: FeedbackStatus;
  created_at?: string;
  /** User id of the administrator. */
  handled_by?: number;
  handled_at?: string;
  handle_note?: string;
}

/**
 * An id of 0 in `user_id` or `handled_by` means that there is none, hence `|| undefined`. If
 * `enumWord` finds no word for a value, the category becomes `OTHER` and the status `NEW`, so both
 * are set in each item. The casts are needed because `toUpperCase` returns a plain string.
 */
export const mapFeedbackItem = (feedback: Feedback): FeedbackItem => ({
  id: toSafeInteger(feedback.id, 'id'),
  user_id: toSafeInteger(feedback.userId, 'user_id') || undefined,
  username: feedback.username,
  phone: feedback.phone || undefined,
  category: (enumWord(FeedbackCategoryEnum, feedback.category)?.toUpperCase() ??
    'OTHER') as FeedbackCategory,
  content: feedback.content,
  contact: feedback.contact || undefined,
  diagnostic_trace_id: feedback.diagnosticTraceId || undefined,
  page: feedback.page || undefined,
  app_version: feedback.appVersion || undefined,
  client_info: feedback.clientInfo || undefined,
  status: (enumWord(FeedbackStatusEnum, feedback.status)?.toUpperCase() ?? 'NEW') as FeedbackStatus,
  created_at: timestampToIso(feedback.createdAt),
  handled_by: toSafeInteger(feedback.handledBy, 'handled_by') || undefined,
  handled_at: timestampToIso(feedback.handledAt),
  handle_note: feedback.handleNote || undefined,
});
