import { randomUUID } from 'node:crypto';
import type { EventContext } from '#schema/common/v1/event_pb.ts';
import {
  RecordUserBehaviorBatchRequestSchema,
  RecordUserBehaviorBatchResponseSchema,
  RecordUserBehaviorRequestSchema,
  RecordUserBehaviorResponseSchema,
  type RecordUserBehaviorRequest,
} from '#schema/vorlane/operations/v1/behavior_pb.ts';
import {
  ReportClientErrorRequestSchema,
  ReportClientErrorResponseSchema,
} from '#schema/vorlane/operations/v1/client_error_pb.ts';
import type { ApiRequest } from './core/routeTypes.ts';
import type { Controller } from './controller.ts';
import { timestampOf } from './core/days.ts';
import { read, reply } from './core/messages.ts';
import { HttpError } from './core/httpError.ts';
import type { State } from './core/state.ts';

interface StoredEvent {
  uid: number;
  id: string;
  acceptedAt: string;
}

/** Accepts an event once, however often it is sent, and gives the receipt for it. Nobody reads here what it tells. */
export function acceptEvent(state: State, uid: number, context: EventContext | undefined) {
  const { eventId = '' } = context ?? {};
  if (!eventId) throw new HttpError(400, 'BEHAVIOR_EVENT_INVALID', 'The event has no id');
  const events = state.table<StoredEvent>('behavior_event');
  const earlier = events.get(eventId);
  const acceptedAt = new Date().toISOString();
  const stored = earlier ?? events.put(eventId, { uid, id: randomUUID(), acceptedAt });
  return {
    eventId,
    behaviorEventId: stored.id,
    idempotency: { replayed: earlier !== undefined },
    acceptedAt: timestampOf(stored.acceptedAt),
  };
}

/** What clients report about their own work. */
export const telemetry: Controller = ({ state }) => {
  const accept = (uid: number, event: RecordUserBehaviorRequest) =>
    acceptEvent(state, uid, event.context);

  function record(call: ApiRequest) {
    const receipt = accept(call.uid, read(RecordUserBehaviorRequestSchema, call));
    return reply(RecordUserBehaviorResponseSchema, { receipt });
  }

  function recordBatch(call: ApiRequest) {
    const batch = read(RecordUserBehaviorBatchRequestSchema, call);
    const receipts = state.together(() => batch.events.map((event) => accept(call.uid, event)));
    const response = { receipts, acceptedCount: receipts.length };
    return reply(RecordUserBehaviorBatchResponseSchema, response);
  }

  function reportError(call: ApiRequest) {
    const { level, message, page } = read(ReportClientErrorRequestSchema, call);
    console.warn(`Client ${level} on ${page}: ${message}`);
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
