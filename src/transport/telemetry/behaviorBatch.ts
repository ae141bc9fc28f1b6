/*
 * Checks stored events against the schema and sends the valid ones as one batch. A failed request
 * throws, so the outbox keeps its events.
 */
import { fromJson } from '#schema/runtime.ts';
import {
  RecordUserBehaviorBatchRequestSchema,
  type RecordUserBehaviorRequest,
  RecordUserBehaviorRequestSchema,
} from '#schema/vorlane/operations/v1/behavior_pb.ts';
import { apiCall, messageBody } from '#transport/calls/apiCall.ts';
import { lenientReadOptions } from '#transport/calls/replyChecks.ts';

/**
 * Returns a list of one event or none, so that `flatMap` drops the invalid ones.
 */
function readEvent(stored: unknown): RecordUserBehaviorRequest[] {
  try {
    const event = fromJson(RecordUserBehaviorRequestSchema, stored, lenientReadOptions);
    return event.context?.eventId ? [event] : [];
  } catch {
    return [];
  }
}

/** Sends stored events. Leaves out invalid ones, which an older version may have stored. */
export async function sendBehaviorEvents(stored: readonly unknown[]): Promise<void> {
  const events = stored.flatMap(readEvent);
  // Returning normally lets the outbox remove a batch that has only invalid events.
  if (events.length === 0) return;
  await apiCall('POST', '/analytics/behavior-events:batch', {
    body: messageBody(RecordUserBehaviorBatchRequestSchema, { events }),
  });
}
