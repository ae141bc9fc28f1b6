/*
 * Builds the messages of behavior events and reads the service's receipts. An observation gets a
 * context with id, time and client from `newBehaviorEventContext`, and `behaviorEvent` turns both
 * into JSON that can be stored. The other builders supply parts of observations: durations, edit
 * sessions and references to resources.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampFromDate, timestampFromMs } from '@bufbuild/protobuf/wkt';
import { clamp } from '#base/clamp.ts';
import { randomUuid } from '#base/random.ts';
import { type EditSession, EditSessionSchema } from '#schema/agent/summary/v1/edit_session_pb.ts';
import {
  type EventContext,
  EventContextSchema,
  type EventReceipt,
} from '#schema/common/v1/event_pb.ts';
import { create } from '#schema/runtime.ts';
import {
  RecordUserBehaviorRequestSchema,
  type UserBehaviorResourceRef,
  UserBehaviorResourceRefSchema,
} from '#schema/vorlane/operations/v1/behavior_pb.ts';
import { messageBody } from '#transport/calls/apiCall.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { getClientInfo } from './clientInfo.ts';

/** The content of an event. */
export type Observation = MessageInitShape<typeof RecordUserBehaviorRequestSchema>['observation'];

/** The service's confirmation of an event. */
export interface BehaviorReceipt {
  /**
   * The id from the event's context, chosen by the client.
   */
  event_id: string;
  behavior_event_id: string;
  /** Whether the service already had the event. */
  replayed: boolean;
  /**
   * Comes from the receipt's timestamp, as ISO text.
   */
  accepted_at?: string;
}

/**
 * The defaults are evaluated at each call, so every event gets its own id and time. A caller that
 * passes an id can send the same event again under it.
 */
export const newBehaviorEventContext = (
  eventId = randomUuid(),
  occurredAt = new Date(),
): EventContext =>
  create(EventContextSchema, {
    eventId,
    occurredAt: timestampFromDate(occurredAt),
    client: getClientInfo(),
  });

/** Returns an event as JSON. */
export const behaviorEvent = (observation: Observation, context = newBehaviorEventContext()) =>
  messageBody(RecordUserBehaviorRequestSchema, { context, observation });

/**
 * Without a receipt the result is undefined. A receipt without idempotency data counts as not
 * replayed.
 */
export const toBehaviorReceipt = (receipt?: EventReceipt): BehaviorReceipt | undefined =>
  receipt && {
    event_id: receipt.eventId,
    behavior_event_id: receipt.behaviorEventId,
    replayed: receipt.idempotency?.replayed ?? false,
    accepted_at: timestampToIso(receipt.acceptedAt),
  };

/**
 * Returns a duration for an event, as a whole number. The duration is never negative, even if the clock was changed.
 */
export const spanOf = (milliseconds: number, longest = Number.MAX_SAFE_INTEGER): bigint =>
  BigInt(Math.round(clamp(milliseconds, 0, longest)));

/** Returns an edit session that ends now. `startedAt` is in milliseconds since the epoch. */
export const editSessionUntilNow = (id: string, startedAt: number, longest?: number): EditSession =>
  create(EditSessionSchema, {
    editSessionId: id,
    startedAt: timestampFromMs(startedAt),
    durationMs: spanOf(Date.now() - startedAt, longest),
  });

/**
 * Maps each kind to the member of the message that holds its id. "moment" is missing because its
 * id is a bigint, while these are text.
 */
const resourceMembers = {
  run: 'runId',
  document: 'documentId',
  goal: 'goalId',
  relation: 'relationId',
  relation_edge: 'relationEdgeId',
  hotword: 'hotwordId',
  voiceprint: 'voiceprintFeatureId',
  todo: 'todoId',
  schedule: 'scheduleId',
  conversation: 'conversationId',
  suggestion: 'suggestionId',
} as const;

/**
 * A new entry in `resourceMembers` extends this type by itself.
 */
export type BehaviorResourceKind = keyof typeof resourceMembers | 'moment';

export const behaviorResource = (
  kind: BehaviorResourceKind,
  id: string | number,
): UserBehaviorResourceRef =>
  create(UserBehaviorResourceRefSchema, {
    resource:
      kind === 'moment'
        ? { case: 'momentId', value: BigInt(id) }
        : { case: resourceMembers[kind], value: String(id) },
  });
