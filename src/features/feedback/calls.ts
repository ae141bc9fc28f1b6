/*
 * Sends feedback to the service, together with the diagnostic context, and turns the reply into a
 * `FeedbackItem`.
 */
import { SubmitFeedbackResponseSchema } from '#schema/vorlane/operations/v1/feedback_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { diagnosticContext } from '#transport/failures/diagnosticContext.ts';
import { type FeedbackCategory, mapFeedbackItem } from './records.ts';

interface FeedbackInput {
  category: FeedbackCategory;
  content: string;
  /** An email address or phone number for an answer. */
  contact?: string;
}

/**
 * The service expects the full enum name, so `BUG` is sent as `FEEDBACK_CATEGORY_BUG`. A missing
 * contact is sent as an empty string.
 */
export const submitFeedback = ({ category, content, contact = '' }: FeedbackInput) =>
  apiCall('POST', '/feedback', {
    body: {
      category: `FEEDBACK_CATEGORY_${category}`,
      content,
      contact,
      ...diagnosticContext(),
    },
    reply: SubmitFeedbackResponseSchema,
    read: ({ feedback }) => mapFeedbackItem(requirePart(feedback, 'feedback')),
  });
