/*
 * Posts a user's feedback together with the fields of diagnosticContext, and maps the item in the
 * reply to the client's form.
 */
import { SubmitFeedbackResponseSchema } from '#schema/vorlane/operations/v1/feedback_pb.ts';
import { type FeedbackCategory, mapFeedbackItem } from '#admin/feedback.ts';
import { apiCall } from '#transport/http/apiCall.ts';
import { diagnosticContext } from '#transport/http/diagnosticContext.ts';
import { requirePart } from '#transport/http/replyChecks.ts';

interface FeedbackInput {
  category: FeedbackCategory;
  content: string;
  /** How to reach the user. */
  contact?: string;
}

export const feedbackApi = {
  // The category is sent with the enum's prefix, so it must be the rest of a name that the service
  // knows. The diagnostic fields are spread last and would win over an equal name above.
  submitFeedback: ({ category, content, contact = '' }: FeedbackInput) =>
    apiCall('POST', '/feedback', {
      body: {
        category: `FEEDBACK_CATEGORY_${category}`,
        content,
        contact,
        ...diagnosticContext(),
      },
      reply: SubmitFeedbackResponseSchema,
      read: ({ feedback }) => mapFeedbackItem(requirePart(feedback, 'feedback')),
    }),
};
