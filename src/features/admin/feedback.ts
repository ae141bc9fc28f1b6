/*
 * Lists user feedback for administrators and changes the status of single items. Both calls put
 * the prefix `FEEDBACK_STATUS_` before the status word and return items converted by
 * `mapFeedbackItem`.
 */
import { type FeedbackStatus, mapFeedbackItem } from '#features/feedback/records.ts';
import {
  AdminListFeedbackResponseSchema,
  AdminUpdateFeedbackResponseSchema,
} from '#schema/vorlane/operations/v1/admin_feedback_pb.ts';
import { apiCall, path } from '#transport/calls/apiCall.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { toCountedList } from './countedList.ts';

interface FeedbackFilter {
  status?: FeedbackStatus;
  offset?: number;
  limit?: number;
}

/**
 * Without a status, `&&` passes undefined on instead of building the text
 * "FEEDBACK_STATUS_undefined". Paging goes by offset: with a limit of 50, the third page starts at
 * offset 100.
 */
export const adminListFeedback = ({ status, offset = 0, limit = 50 }: FeedbackFilter = {}) =>
  apiCall('GET', '/admin/feedback', {
    query: {
      status: status && `FEEDBACK_STATUS_${status}`,
      'page.offset': offset,
      'page.limit': limit,
    },
    reply: AdminListFeedbackResponseSchema,
    read: ({ items, pageInfo }) => toCountedList(items.map(mapFeedbackItem), pageInfo),
  });

/**
 * Without a note, an empty `handle_note` is sent rather than none.
 */
export const adminUpdateFeedback = (id: number, status: FeedbackStatus, note = '') =>
  apiCall('POST', path`/admin/feedback/${id}:update`, {
    body: { status: `FEEDBACK_STATUS_${status}`, handle_note: note },
    reply: AdminUpdateFeedbackResponseSchema,
    read: ({ feedback }) => mapFeedbackItem(requirePart(feedback, 'feedback')),
  });
