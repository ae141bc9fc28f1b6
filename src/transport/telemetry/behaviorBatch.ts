import { fromJson } from '#schema/runtime.ts';
import {
  RecordUserBehaviorBatchRequestSchema,
  RecordUserBehaviorRequestSchema,
} from '#schema/vorlane/operations/v1/behavior_pb.ts';
import { apiCall, messageBody } from '#transport/http/apiCall.ts';
import { lenientReadOptions } from '#transport/http/replyChecks.ts';

const readEvent = (stored: unknown) =>
  fromJson(RecordUserBehaviorRequestSchema, stored, lenientReadOptions);

/** The id of a stored event; nothing for one that cannot be read. */
export function eventIdOf(stored: unknown): string | undefined {
  try {
    return readEvent(stored).context?.eventId || undefined;
  } catch {
    return undefined;
  }
}

export const sendBehaviorEvents = (stored: readonly unknown[]): Promise<void> =>
  apiCall('POST', '/analytics/behavior-events:batch', {
    body: messageBody(RecordUserBehaviorBatchRequestSchema, { events: stored.map(readEvent) }),
  });
