/*
 * Answers what clients report about user behaviour and about their own errors. Behaviour events go
 * through `receiptFor`, singly or in a batch, which turns the id in an event's context into a
 * receipt. Error reports reach the console at most. No state is kept between calls.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import type { EventContext } from '#schema/common/v1/event_pb.ts';
import {
  RecordUserBehaviorBatchRequestSchema,
  RecordUserBehaviorBatchResponseSchema,
  RecordUserBehaviorRequestSchema,
  RecordUserBehaviorResponseSchema,
} from '#schema/vorlane/operations/v1/behavior_pb.ts';
import {
  ReportClientErrorRequestSchema,
  ReportClientErrorResponseSchema,
} from '#schema/vorlane/operations/v1/client_error_pb.ts';
import type { Controller } from './controller.ts';
import { HttpError } from './core/httpError.ts';
import { read, reply } from './core/messages.ts';
import type { ApiRequest } from './core/routeTypes.ts';

/** Returns the receipt for a reported event. Events are not stored. */
export function receiptFor(context: EventContext | undefined) {
  const { eventId = '' } = context ?? {};
  // A missing context and an empty id both arrive here as an empty id, and are refused with the
  // same 400.
  if (!eventId) throw new HttpError(400, 'BEHAVIOR_EVENT_INVALID', 'The event has no id');
  return { eventId, behaviorEventId: eventId, idempotency: {}, acceptedAt: timestampNow() };
}

/** Receives events and errors that clients report. */
export const telemetry: Controller = () => {
  function record(call: ApiRequest) {
    const receipt = receiptFor(read(RecordUserBehaviorRequestSchema, call).context);
    return reply(RecordUserBehaviorResponseSchema, { receipt });
  }

  function recordBatch(call: ApiRequest) {
    const batch = read(RecordUserBehaviorBatchRequestSchema, call);
    // One event without an id throws out of `map`, so the whole batch is refused and no receipts
    // are returned. Otherwise the receipts have the order of the events.
    const receipts = batch.events.map(({ context }) => receiptFor(context));
    const response = { receipts, acceptedCount: receipts.length };
    return reply(RecordUserBehaviorBatchResponseSchema, response);
  }

  function reportError(call: ApiRequest) {
    const { level, message, page } = read(ReportClientErrorRequestSchema, call);
    // Clients also report measurements here. Don't print them, because users look for their sign-in code in this output.
    if (!message.endsWith('_timing')) console.warn(`Client ${level} on ${page}: ${message}`);
    // The reply is the same whether or not the message was printed.
    return reply(ReportClientErrorResponseSchema);
  }

  return {
    calls: [
      ['POST', '/analytics/behavior-events', 'user', record],
      ['POST', '/analytics/behavior-events:batch', 'user', recordBatch],
      ['POST', '/analytics/acquisition-events', 'anyone', () => ({ body: {} })],
      ['POST', '/client-errors', 'anyone', reportError],
    ],
  };
};
